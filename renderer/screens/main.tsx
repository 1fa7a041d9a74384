/*
 * Draws the screen that the address names, with the window's bridge or, where there is none, the
 * absent one.
 */
import type { ScreensBridge } from '@quendal/bridges/contract'
import { ABSENT_SCREENS_BRIDGE } from '../absent-bridges'
import { startPage } from '../start-page'
import { AppScreen } from './app-screen'
import { screenAt } from './screen-at'

const bridge = (window as { companyApp?: ScreensBridge }).companyApp ?? ABSENT_SCREENS_BRIDGE

startPage(<AppScreen screen={screenAt(location)} bridge={bridge} />)
