#pragma once

enum eWindowState : int { WS_CLOSED = 1, WS_CLOSING, WS_OPENED, WS_OPENING };
