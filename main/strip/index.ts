export { STRIP_HEIGHT, Strip } from './strip'
export { stripAddress } from './strip-address'
