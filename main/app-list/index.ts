export { AppList, isRefused, type ListRead, MY_APPS_PATH, type NotMade } from './app-list'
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
export { PatientList } from './patient-list'
export { PersonList, type PersonListRead } from './person-list'
