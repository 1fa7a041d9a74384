// A page that shows only info hints imports `hints/info-hint`, and then loads no popover before one is used.

export { useHydrationSettledValue } from '@quendal/kit/page-hooks'
export { FIRST_USE_HINT_DETAIL_MAX, FIRST_USE_HINT_TITLE_MAX, FirstUseHint, FirstUseHintLine } from './first-use-hint'
export { InfoHint, type InfoHintProps } from './info-hint'
export { FirstUseHintProvider, type FirstUseHintStore, useFirstUseHint } from './learned-hints'
