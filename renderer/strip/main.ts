// The kit's two files are named directly: their indexes would bring code that the strip never uses.
import type { StripBridge } from '@quendal/bridges/contract'
import { markAppBooted } from '@quendal/kit/chunk-loading/booted'
import { newTabsOpenOutside } from '@quendal/kit/outbound/blocked-tab'
import { startStrip } from './strip'

newTabsOpenOutside()
startStrip(window, (window as { myOrvekStrip?: StripBridge }).myOrvekStrip)
markAppBooted()
