export { newTabsOpenOutside, opensFromHere } from './blocked-tab'
export { isOutboundUrl, isOwnHost, isWebAddress } from './hosts'
export { openOutbound, openWindow } from './open'
export { isScriptAddress } from './script-address'
