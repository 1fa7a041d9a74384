// What kind of column a stored field is. Nothing here draws.
export {
  allowedTypesOf,
  businessZoneOf,
  fieldKind,
  fieldKindFor,
  fieldTypeLabel,
  fieldTypeOf,
  hasAllowedTypes,
  isButtonField,
  isSignatureField,
  type KernelTables,
  type KindField,
  ratingMaxOf,
  specialFormatOf,
} from './field-kind'
export { FIELD_TYPE_GROUPS, FIELD_TYPES, type FieldType, fieldTypeEntry } from './field-types'
export {
  COLUMN_KINDS,
  type ColumnKind,
  FIELD_KINDS,
  type FieldKind,
  type FieldTypeId,
  LINK_KINDS,
  SPECIAL_FORMATS,
  type SpecialFormat,
} from './kinds'
export { FIELD_KIND_CATALOGUE, isStoredKind } from './stored-kinds'
