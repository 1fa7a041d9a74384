export { handleScreenAsks } from './channels'
export {
  isOfflineCode,
  onUnreachable,
  SLOW_PAGE_MS,
  type WaitingPlace,
  watchOnline,
} from './offline'
export { plainPage, standInPage } from './plain-page'
export { beginTurn, isScreen, type ScreenPlace, showScreen } from './show-screen'
