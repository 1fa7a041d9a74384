export { KindStandIn, type KindStandInProps, standInKindOf } from './kind-stand-in'
export { type KindStandInOptions, KindStandInOptionsContext, useKindStandInOptions } from './options'
