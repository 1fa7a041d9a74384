// What kind of column a stored field is. Nothing here draws.
export {
  allowedTypesOf,
  businessZoneOf,
  type FieldKind,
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
  SPECIAL_FORMATS,
  type SpecialFormat,
  specialFormatOf,
} from './field-kind'
export {
  FIELD_KIND_CATALOGUE,
  FIELD_TYPE_GROUPS,
  FIELD_TYPES,
  type FieldType,
  fieldTypeEntry,
  isStoredKind,
} from './field-types'
