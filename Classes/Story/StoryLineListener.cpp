#include "Classes/Story/StoryLineListener.h"

#include "Classes/Story/StoryLine.h"

StoryLineListener::~StoryLineListener() { StoryLine::getInstance().delStoryLineListener(this); }
