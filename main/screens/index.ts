export { handleScreenAsks } from './channels'
export { isOfflineCode, watchOnline } from './offline'
export { beginTurn, isScreen, problemKindFor, showScreen } from './show-screen'
