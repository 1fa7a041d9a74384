// Stand-ins for the four bridges, so that a page opens in a test or a plain browser without the desktop process.
import {
  BUILT_METHODS,
  type BuiltBridge,
  FIRST_SCREEN_METHODS,
  type FirstScreenBridge,
  SCREENS_METHODS,
  type ScreensBridge,
  STRIP_METHODS,
  type StripBridge,
} from '../contract'
import { firstScreenState, PROVIDERS, stripState } from './samples'
import { type Script, scriptedBridge } from './scripted-bridge'

export { firstScreenState, homeApp, PROVIDERS, sampleFace, signedInState, stripRow, stripState } from './samples'
export type { Script } from './scripted-bridge'

export const scriptedFirstScreen = (script: Script<FirstScreenBridge> = {}) =>
  scriptedBridge<typeof FIRST_SCREEN_METHODS, FirstScreenBridge>(FIRST_SCREEN_METHODS, {
    state: () => firstScreenState(),
    ...script,
  })

export const scriptedScreens = (script: Script<ScreensBridge> = {}) =>
  scriptedBridge<typeof SCREENS_METHODS, ScreensBridge>(SCREENS_METHODS, {
    signInChoices: () => ({ providers: PROVIDERS }),
    ...script,
  })

export const scriptedStrip = (script: Script<StripBridge> = {}) =>
  scriptedBridge<typeof STRIP_METHODS, StripBridge>(STRIP_METHODS, { state: () => stripState(), ...script })

export const scriptedBuilt = (script: Script<BuiltBridge> = {}) =>
  scriptedBridge<typeof BUILT_METHODS, BuiltBridge>(BUILT_METHODS, {
    signIn: () => false,
    chatOn: () => false,
    ...script,
  })
