export { AppList, type ListRead } from './app-list'
export {
  AUTOMATIC_KINDS,
  inYourApps,
  isDrawnCompanyIcon,
  KNOWN_SECTIONS,
  type ListedApp,
  OWN_MAKES,
  offeredOnTheHome,
  type Starter,
} from './listed-apps'
export { PersonList, type PersonListRead } from './person-list'
