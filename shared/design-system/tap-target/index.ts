export { formatTapShortcut } from '@quendal/design-system/input-mode'
export {
  getTapTargetLinkComponent,
  setTapTargetLinkComponent,
  type TapTargetLinkComponent,
  type TapTargetLinkProps,
} from '@quendal/design-system/link-slot'
export { TouchBoxScopeContext } from '@quendal/design-system/touch-box'
export { TapTargetButtonGroup, type TapTargetButtonGroupProps } from './buttons/group'
export {
  type TapSolidProps,
  TapTargetButton,
  TapTargetButtonDestructive,
  TapTargetButtonForGroup,
  TapTargetButtonOutline,
  TapTargetButtonSolid,
  TapTargetButtonTransparent,
} from './buttons/looks'
export {
  TapTargetBackButton,
  TapTargetCloseButton,
  TapTargetDoneButton,
  TapTargetFullscreenButton,
  TapTargetLoadingButton,
  TapTargetMoreButton,
  TapTargetNextButton,
  TapTargetSendButton,
  TapTargetToolButton,
} from './buttons/named-buttons'
export {
  resolveTapVariant,
  TapDefaultVariant,
  TapSurface,
  type TapSurfaceKind,
  type TapVariant,
  useTapDefaultVariant,
  useTapSurface,
} from './buttons/surface'
export type { TapButtonProps, TapGlyphTone, TapSolidTone } from './buttons/tap-props'
export { TapWrap, type TapWrapProps } from './buttons/tap-wrap'
export { COPY_FEEDBACK_MS, TapTargetCopyButton, type TapTargetCopyButtonProps } from './copy-button'
export { enableTapTargetGuard } from './guard-switch'
export { TapTargetLabeled, type TapTargetLabeledProps } from './labeled'
export { TapTargetSearchGroup, type TapTargetSearchGroupProps } from './search-group'
export {
  DeferredTapTooltip,
  type DeferredTapTooltipProps,
  TAP_HOVER_DELAY_MS,
  type TapTooltipSettings,
  withTapTooltip,
} from './tooltip'
