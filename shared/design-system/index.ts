// The public face, for organizations' page code. Our own code imports the one module it needs.
// Here `Button` and `Input` are the basic ones; those of the control family are in `./controls`.
export {
  errorSentenceOf,
  FALLBACK_ERROR_SENTENCE,
  isOfflineError,
  isRawErrorText,
  isTimedOutError,
  peopleErrorSentence,
  TIMED_OUT_SENTENCE,
} from '@quendal/kit/error-sentences'
export { displayId } from '@quendal/kit/format'
export { shortUtcDate as stableDateText } from '@quendal/kit/format-time'
export { MOBILE_BREAKPOINT, useIsMobile } from '@quendal/kit/media-query'
export { getTapTargetLinkComponent, setTapTargetLinkComponent } from '@quendal/tap-target/link-slot'
export { Button, buttonVariants } from './button'
export { cn, setClassMerger } from './cn'
export { controlValue } from './control-value'
export {
  ErrorActions,
  ErrorActionsProvider,
  ErrorBox,
  ErrorCardMenusProvider,
  ErrorNotice,
  ErrorNoticeBoundary,
  ErrorRawDetailProvider,
  useErrorActions,
  useErrorCardMenus,
  useErrorRawDetailAllowed,
} from './errors'
export { BasicInput, EnterInput, FIELD_SURFACE_CLASS, Input, InputWithPrefix, Label } from './fields'
export { HostLink } from './links'
export { Separator } from './separator'
