// What reads the tables of kinds. The package's registry loads it at its first read.
export {
  type ChildKindEdge,
  getKindInputContractBySlug,
  type KindInputContract,
  type KindSample,
  type KindSearch,
  type KindSummary,
  listCanonicalKindSamples,
  listChildKindEdgesFromTables,
  listKindsUsingFromTables,
  listSavedKindSlugs,
  readKindStartingValue,
  searchKindSummaries,
} from './catalogue'
export {
  GENERIC_STRUCTURED_COMPONENT_KEY,
  type KindComponentRow,
  projectRows,
  sortKindComponentRows,
  TABLE_KIND_COMPONENT,
} from './component-rows'
export { getKindComponentBySlug, getKindComponentsBySlugs } from './components'
export {
  KIND_COMPONENT_LAYER_TABLE,
  KIND_COMPONENT_TABLE,
  KIND_DEFINITION_TABLE,
  KIND_EDGE_TABLE,
  KIND_EXAMPLE_TABLE,
  KINDS_USING_FUNCTION,
} from './declarations'
export {
  getKindEntriesBySlugsFromTables,
  getKindSchemaAndMetaBySlugFromTables,
  getKindSchemaBySlugFromTables,
  getKindSchemasAndMetaBySlugsFromTables,
  type KindEntry,
  type KindRenderRequest,
  type KindRenderSets,
  type KindSchemaAndMeta,
  readKindPresentations,
  readKindRenderSets,
  reconstructKindRegistry,
} from './definitions'
export {
  deriveKindSchema,
  GENERATED_CONTRACT_FAMILY_VALUES,
  kindFamilyFromMetadata,
  kindLoadingComponentFromMetadata,
} from './derive-schema'
export { KindComponentTablesError, KindRenderReadError, KindTablesError } from './errors'
export { memoByVersion } from './memo-by-version'
export { resetSchemalessKindReports } from './reports'
