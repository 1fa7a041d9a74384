export { handleScreenAsks } from './channels'
export { isOfflineCode, SLOW_PAGE_MS, type WaitingPlace, watchOnline } from './offline'
export { beginTurn, isScreen, type ScreenPlace, showScreen } from './show-screen'
