export { restoreLeftOff } from './left-off'
export {
  type GoOptions,
  goToPlace,
  loadPlace,
  onPageStep,
  type PageStep,
  pageNavigator,
  pagePlace,
  usePageStep,
} from './page-history'
