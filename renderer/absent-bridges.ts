// What a page finds outside the application: presses do nothing, and whatever needs an answer is refused.
import type { FirstScreenBridge, FirstScreenState, ScreensBridge } from '@quendal/bridges/contract'

const nothing = async () => {}
const refuse = async () => 'No connection.'

const ALIKE = {
  signIn: nothing,
  passwordSignIn: refuse,
  createAccount: refuse,
  codeSignIn: refuse,
  mailCode: refuse,
  abandonReset: nothing,
  page: nothing,
  home: nothing,
}

const WELCOME: FirstScreenState = {
  mode: 'welcome',
  canSignIn: true,
  signedIn: false,
  waiting: false,
  signedOut: false,
  problem: null,
  lastCompany: null,
  apps: [],
  starters: [],
  canKeepInDock: false,
  canBuild: false,
  email: null,
  providers: [],
}

export const ABSENT_FIRST_SCREEN_BRIDGE: FirstScreenBridge = {
  ...ALIKE,
  state: async () => WELCOME,
  signOut: nothing,
  cancel: nothing,
  build: nothing,
  addApp: nothing,
  openApp: refuse,
  keepInDock: nothing,
  open: refuse,
  onChanged: nothing,
}

export const ABSENT_SCREENS_BRIDGE: ScreensBridge = {
  ...ALIKE,
  retry: nothing,
  signInChoices: async () => null,
  remove: nothing,
}
