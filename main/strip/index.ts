export { STRIP_HEIGHT, STRIP_PROFILE, Strip, stripHeight } from './strip'
export { stripAddress } from './strip-address'
