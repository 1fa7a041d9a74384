export { DeferredTapTooltip, type DeferredTapTooltipProps, TAP_HOVER_DELAY_MS } from './deferred-tap-tooltip'
export { type TapTooltipSettings, withTapTooltip } from './with-tap-tooltip'
