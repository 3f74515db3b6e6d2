#pragma once

// Why a session with the server failed, as the player is told. The numbers are shared with reports and logs.
enum eServerSessionError {
    SSE_UNKNOWN = 0,
    SSE_FORCED_UPDATE = 1, // the game is too old for the server
    SSE_PROGRESS_ROLLED_BACK = 2,
    SSE_NO_CONNECTION = 3,
    SSE_ACTIVE_ON_OTHER_DEVICE = 4,
    SSE_BANNED = 5,
    SSE_MAINTENANCE = 6,
    SSE_TIME_OUT = 9,
};

enum eServerWarning { SW_SOFT_UPDATE = 0 };

// Why a content file could not be loaded.
enum eServerDlcError {
    SDE_OTHER = 0,
    SDE_NOT_IN_LIST = 1,
    SDE_ALL_SERVERS_TRIED = 2,
    SDE_NO_SERVERS = 3,
    SDE_NO_SPACE = 4,
    SDE_NO_CONNECTION = 5,
    SDE_TIME_OUT = 6, // or an empty answer
    SDE_COULD_NOT_CONNECT = 7,
    SDE_HOST_NOT_FOUND = 8, // or the proxy
};
