export { CARRY_HOP, type OnDropped, type Opened, type OpenedChat, type SignInApp } from './opened'
export {
  appsWereNotRead,
  companySignInApp,
  readOpened,
  readOpenedAsPerson,
  SIGN_IN_KIND_ORDER,
  signInProblemForPeople,
} from './read-opened'
