insert into content_ir.kind_definition (id, organization_id, kind, label, data, sample_data, emitted_json_schema, metadata,
  created_by, created_at)
select pg_temp.row_id('kind', place),
  coalesce(pg_temp.id_of('organizations', value ->> 'organization'), private.system_organization_id()),
  value ->> 'kind', value ->> 'label', value -> 'data', value -> 'sample', nullif(value -> 'schema', 'null'),
  coalesce(value -> 'metadata', '{}'), case when value ? 'organization' then pg_temp.id_of('people', 'ada') end,
  timestamptz '2025-02-01Z' + place * interval '1 minute'
from jsonb_array_elements(pg_temp.demo('kinds')) with ordinality as given (value, place);

insert into content_ir.kind_definition (id, organization_id, kind, label, emitted_json_schema, created_by, created_at)
select pg_temp.row_id('plain-kind', n), private.system_organization_id(), 'plain_' || n, 'Plain ' || n,
  jsonb_build_object('type', 'object', 'properties', jsonb_build_object('text', jsonb_build_object('type', 'string'))),
  null, timestamptz '2025-02-02Z' + n * interval '1 minute'
from generate_series(1, (pg_temp.demo('plainKinds'))::integer) n;

insert into content_ir.kind_example (organization_id, kind_definition_id, is_canonical, data, created_by)
select organization_id, id, true, sample_data, created_by from content_ir.kind_definition where sample_data is not null;

-- Each kind that a schema names inside, by the property that holds it.
insert into content_ir.kind_edge (organization_id, parent_definition_id, child_definition_id, field_name, position, created_by)
select parent.organization_id, parent.id, child.id, property.key,
  row_number() over (partition by parent.id order by property.key) - 1, parent.created_by
from content_ir.kind_definition parent,
  jsonb_each(parent.emitted_json_schema -> 'properties') property,
  lateral (select coalesce(property.value -> 'items', property.value) #>> '{properties,__kind,const}' as kind) held
  join content_ir.kind_definition child on child.kind = held.kind;

insert into content_ir.kind_component (organization_id, kind_definition_id, component_key, is_default, created_by)
select organization_id, id, kind, true, created_by from content_ir.kind_definition
where kind in ('contact', 'cooking_recipe', 'task_list', 'quiz_set', 'chart', 'stats');

-- Ada sees contacts in a way of her own.
insert into content_ir.kind_component_layer (organization_id, kind, component_key, audience_user_id, created_by)
select pg_temp.id_of('organizations', 'northwind'), 'contact', 'contact_compact', ada, ada
from pg_temp.id_of('people', 'ada') ada;
