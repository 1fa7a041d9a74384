export { storedKindValue } from '../../artifacts/stored-kind-value'
export { KindStandIn, type KindStandInProps, standInKindOf } from './kind-stand-in'
export { type KindStandInOptions, KindStandInOptionsContext, useKindStandInOptions } from './options'
