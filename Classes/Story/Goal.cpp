/*
 * Turns a condition into postfix tokens once, when it is set, and works them out on a stack of
 * booleans whenever isReached is called. Signs wait on a stack of characters until their operands
 * are out. A malformed text is not reported: a missing operand makes its sign false, and any
 * number of values left over but one makes the whole false.
 */
#include "Classes/Story/Goal.h"

#include <algorithm>
#include <utility>

namespace {

bool isSign(char c) { return c == '!' || c == '&' || c == '|'; }
bool isParenthesis(char c) { return c == '(' || c == ')'; }
bool isSpace(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
int priorityOf(char sign) { return sign == '!' ? 2 : sign == '&' ? 1 : 0; }
bool isOperator(const std::string& token) { return !token.empty() && isSign(token[0]); }

// One sign at most makes way for the next: "!!A" is never reached, and old data relies on how the rest falls.
void placeSign(char sign, std::string& waiting, std::vector<std::string>& tokens) {
    // In "A & !B | C" the "|" moves out only the "!", so the tokens are A B ! C | & and the
    // meaning is A & (!B | C). The isSign test matters because priorityOf gives "(" 0, the same as
    // "|".
    if (!waiting.empty() && isSign(waiting.back()) && priorityOf(waiting.back()) >= priorityOf(sign)) {
        tokens.emplace_back(1, waiting.back());
        waiting.pop_back();
    }
    waiting.push_back(sign);
}

void closeParenthesis(std::string& waiting, std::vector<std::string>& tokens) {
    while (!waiting.empty()) {
        const char top = waiting.back();
        waiting.pop_back();
        if (top == '(') return;
        tokens.emplace_back(1, top);
    }
    // The empty name adds a value of its own, so "A)" ends with two values and is not reached.
    tokens.emplace_back(); // opened nowhere
}

std::vector<std::string> toPostfix(const std::string& expression) {
    std::vector<std::string> tokens;
    std::string waiting = "(", operand;
    // The added outer parentheses make the loop itself push the last operand and the signs still
    // waiting.
    const std::string text = expression + ')';
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (!isSign(c) && !isParenthesis(c) && !isSpace(c)) {
            operand += c;
            continue;
        }
        if (!operand.empty()) tokens.push_back(std::exchange(operand, {}));
        if (isSign(c)) placeSign(c, waiting, tokens);
        if (c == '(') waiting.push_back(c);
        if (c == ')') closeParenthesis(waiting, tokens);
        // i + 1 stays in range, as the text ends in ')' and c is another character here.
        if ((c == '&' || c == '|') && text[i + 1] == c) ++i; // "&&" is "&"
    }
    return tokens;
}

bool pop(std::vector<bool>& values) {
    const bool value = values.back();
    values.pop_back();
    return value;
}

bool apply(char sign, std::vector<bool>& values) {
    if (values.empty()) return false;
    const bool first = pop(values);
    if (sign == '!') return !first;
    if (values.empty()) return false;
    const bool second = pop(values);
    return sign == '&' ? first && second : first || second;
}

} // namespace

void Goal::setupCheckedExpression(const std::string& expression) {
    expression_ = expression;
    postfix_ = toPostfix(expression);
}

bool Goal::isReached() const {
    std::vector<bool> values;
    for (const std::string& token : postfix_)
        values.push_back(isOperator(token) ? apply(token[0], values) : checker_ && checker_->checkCondition(token));
    // An empty expression leaves no value and "A B" leaves two; neither is reached.
    return values.size() == 1 && values[0];
}
