export { ErrorBox, type ErrorBoxProps } from './error-box'
export { ErrorNotice, type ErrorNoticeProps } from './error-notice'
export { ErrorNoticeBoundary, type ErrorNoticeBoundaryProps } from './error-notice-boundary'
export {
  ErrorActions,
  ErrorActionsProvider,
  type ErrorCardMenus,
  ErrorCardMenusProvider,
  type ErrorFacts,
  ErrorRawDetailProvider,
  useErrorActions,
  useErrorCardMenus,
  useErrorRawDetailAllowed,
} from './host-slots'
export { isSignedOutError } from './signed-out'
