import type { FirstScreenBridge } from '@quendal/bridges/contract'
import { ABSENT_FIRST_SCREEN_BRIDGE } from '../absent-bridges'
import { startPage } from '../start-page'
import { FirstScreen } from './first-screen'
import { createFirstScreenStore } from './store'

const store = createFirstScreenStore(
  (window as { companyApp?: FirstScreenBridge }).companyApp ?? ABSENT_FIRST_SCREEN_BRIDGE,
)

startPage(<FirstScreen store={store} />)
store.read()
