export { handleStripAsks } from './channels'
export { STRIP_HEIGHT, STRIP_PROFILE, Strip, stripHeight } from './strip'
