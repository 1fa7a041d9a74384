// Finds JSON Schemas in values, in whatever wrapper they come, and says what is in them.
export { jsonTextOf as schemaKeyText } from '../../source/json-text/format'
export {
  askProviders,
  NO_PROVIDER_ANSWER,
  type ProviderCheckReport,
  type SchemaCheck,
  wereProvidersAsked,
} from './ask-providers'
export { detectSchemaDocument, looksLikeJsonSchema, type SchemaDocument, type SchemaWrapper } from './document'
export {
  checkSchemaDocument,
  type ProviderFinding,
  type ProviderVerdict,
  providerVerdicts,
  SCHEMA_PROVIDERS,
  type SchemaFinding,
} from './findings'
export { type SchemaNode, schemaTypeLabel } from './nodes'
export { OUTLINE_ROW_LIMIT, outlineSchema, type SchemaFieldRow, type SchemaStats, schemaStats } from './outline'
export { collectRefNames, stripSchemaDescriptions } from './rewrite'
