// How a person says which records something points at.
export { AddressChip, type AddressChipProps } from './address-chip'
export { RecordAddressPick, type RecordAddressPickProps } from './record-address-pick'
export type { RelationFieldFacts, RelationFieldValue } from './relation'
export { RelationFieldPick, type RelationFieldPickProps } from './relation-field-pick'
export { tellApartDetails } from './tell-apart'
