/** The ids of the design system's value formats. They stand here so that the data layer can know them too. */
export const VALUE_FORMAT_IDS = [
  'text',
  'number',
  'integer',
  'boolean',
  'date',
  'datetime',
  'time',
  'json',
  'array',
  'currency',
  'percent',
  'rating',
  'email',
  'url',
  'phone',
  'color_pair',
  'type_style',
  'shadow',
  'opacity',
  'motion',
  'measure',
] as const

export type ValueFormatId = (typeof VALUE_FORMAT_IDS)[number]
