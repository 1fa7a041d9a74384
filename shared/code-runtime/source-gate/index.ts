export { bannedNameIn } from './breaches'
export { SECURITY_NAMES, SOURCE_GATE_LISTS } from './lists'
