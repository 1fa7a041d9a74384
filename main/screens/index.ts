export { handleScreenAsks } from './channels'
export { isOfflineCode, SLOW_PAGE_MS, watchOnline } from './offline'
export { beginTurn, isScreen, problemKindFor, showScreen } from './show-screen'
