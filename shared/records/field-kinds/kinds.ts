/** What a column of texts can become, in the order in which people are offered it. */
export const COLUMN_KINDS = [
  'text',
  'long_text',
  'number',
  'currency',
  'percent',
  'datetime',
  'checkbox',
  'select',
  'multi_select',
  'email',
  'url',
  'phone',
] as const

export type ColumnKind = (typeof COLUMN_KINDS)[number]

/** Their values lead to something that has a name elsewhere. */
export const LINK_KINDS = ['relation', 'member', 'attachment', 'entity_reference'] as const

/**
 * The words from which pages decide how a field is typed in, shown, filtered and labelled. Add a new one here, or to one
 * of the lists above: the compiler then names each table and switch that has to learn it.
 */
export const FIELD_KINDS = [...COLUMN_KINDS, ...LINK_KINDS, 'json', 'lookup', 'rollup', 'formula'] as const

export type FieldKind = (typeof FIELD_KINDS)[number]

/** The formats that refine a field without changing its kind. */
export const SPECIAL_FORMATS = [
  'rating',
  'duration',
  'created_by',
  'modified_by',
  'status',
  'address',
  'barcode',
  'rich_text',
  'count',
] as const

export type SpecialFormat = (typeof SPECIAL_FORMATS)[number]

// These have no kind of their own either, but people choose them for a column as if they had.
export const TEXT_LOOKS = ['time', 'color_pair', 'type_style', 'shadow'] as const
export const RANGE_LOOKS = ['rating', 'measure'] as const
export const SYSTEM_VALUES = ['autonumber', 'created_time', 'modified_time'] as const

/** All that a person can choose for a column. */
export type FieldTypeId =
  | FieldKind
  | SpecialFormat
  | 'signature'
  | 'button'
  | (typeof TEXT_LOOKS | typeof RANGE_LOOKS | typeof SYSTEM_VALUES)[number]
