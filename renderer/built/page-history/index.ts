export { restoreLeftOff } from './left-off'
export { goToPlace, type PageStep, pageNavigator, pagePlace, usePageStep } from './page-history'
