import type { StripBridge } from '@quendal/bridges/contract'
import { markAppBooted } from '@quendal/kit/chunk-loading'
import { newTabsOpenOutside } from '@quendal/kit/outbound'
import { startStrip } from './strip'

newTabsOpenOutside()
startStrip(window, (window as { myOrvekStrip?: StripBridge }).myOrvekStrip)
markAppBooted()
