export { resolveSchema, structuredShape } from './schema'
export { StructuredValueField, type StructuredValueFieldProps } from './structured-value-field'
