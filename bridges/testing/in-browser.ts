// Run before a shell page's own script, this gives it a bridge with just enough life to reach each of its screens.
import { type FirstScreenState, SCREEN_NAMES } from '../contract'
import { firstScreenState, scriptedFirstScreen, scriptedScreens, scriptedStrip, signedInState } from '.'

let state = firstScreenState()

function turnTo(next: FirstScreenState): null {
  state = next
  firstScreen.send('onChanged')
  return null
}

const firstScreen = scriptedFirstScreen({
  state: () => state,
  passwordSignIn: () => turnTo(signedInState()),
  codeSignIn: () => turnTo(signedInState({ apps: [] })),
  signIn: () => void turnTo(firstScreenState({ waiting: true })),
  cancel: () => void turnTo(firstScreenState()),
  signOut: () => void turnTo(firstScreenState({ signedOut: true })),
  addApp: () => void turnTo({ ...state, mode: 'add' }),
  home: () => void turnTo({ ...state, mode: 'welcome' }),
  open: () => 'No app at this link.',
})

const isScreen = SCREEN_NAMES.some((name) => location.pathname.endsWith(`/${name}.html`))

Object.assign(window, {
  companyApp: (isScreen ? scriptedScreens() : firstScreen).bridge,
  myOrvekStrip: scriptedStrip().bridge,
})
