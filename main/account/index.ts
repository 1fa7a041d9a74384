export { AccountSignIn } from './account-sign-in'
export { AccountState, PROBLEM_LINES } from './account-state'
export { AccountSwitch } from './account-switch'
