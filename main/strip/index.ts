export { handleStripAsks } from './channels'
export { OutsideApps } from './outside'
export { STRIP_HEIGHT, Strip, stripHeight } from './strip'
