// Loaded on demand by prose, where a link leads to a record.
export { plainLinkText } from '@quendal/records/entity-refs'
export { EntityRefChip, type EntityRefChipProps } from './entity-ref-chip'
export { OwnResourceChip } from './own-resource-chip'
export { type ResolvedAddress, useEntityAddress } from './use-entity-address'
