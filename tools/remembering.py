"""Results that the next build will most likely need again: a changed set leaves all other scenes' views as they were."""
import contextlib
import functools
import hashlib
import pickle

earlier, used = {}, {}


def remembered(key, work):
    """What the work answers, which may depend on the key and the tools alone."""
    digest = hashlib.sha1(key if isinstance(key, bytes) else repr(key).encode()).digest()
    if digest not in used:
        used[digest] = earlier[digest] if digest in earlier else work()
    return used[digest]


def remembers(function):
    return functools.wraps(function)(lambda *arguments: remembered((function.__name__, arguments), lambda: function(*arguments)))


@contextlib.contextmanager
def kept_in(file, tools):
    """Other tools forget all; so does a build what it didn't use."""
    with contextlib.suppress(OSError, EOFError, pickle.UnpicklingError):
        earlier.update(pickle.loads(file.read_bytes()).get(tools, {}))
    yield
    file.write_bytes(pickle.dumps({tools: used}))
