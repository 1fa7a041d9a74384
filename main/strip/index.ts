export { handleStripAsks } from './channels'
export { STRIP_HEIGHT, Strip, stripHeight } from './strip'
