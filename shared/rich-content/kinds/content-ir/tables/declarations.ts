export {
  type KindComponentRow as StoredKindComponent,
  kind_component as KIND_COMPONENT_TABLE,
  kind_component_layer as KIND_COMPONENT_LAYER_TABLE,
  kind_definition as KIND_DEFINITION_TABLE,
  kind_edge as KIND_EDGE_TABLE,
  kind_example as KIND_EXAMPLE_TABLE,
  kinds_using as KINDS_USING_FUNCTION,
} from '@quendal/data/tables/content_ir.generated'
