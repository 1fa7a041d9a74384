export { restoreLeftOff } from './left-off'
export { goToPlace, onPageStep, type PageStep, pageNavigator, pagePlace, usePageStep } from './page-history'
