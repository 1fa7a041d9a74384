-- A pick list is a table whose records are its choices. A retired choice is an archived record.

create function store.choices_json(p_organization_id uuid, p_list_id uuid) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('id', id, 'label', document -> 'name', 'retired', deleted_at is not null,
    'deleted_at', deleted_at, 'metadata', jsonb_build_object('retired', deleted_at is not null))), '[]')
  from store.rows_of(p_organization_id, p_list_id, null, null) where not locked);

create function custom.field_options(p_organization_id uuid, p_field_id uuid) returns jsonb language sql stable
return (
  select case when list_id is null then '[]' else store.choices_json(p_organization_id, list_id) end
  from store.choices_table_of(store.field_in(p_organization_id, p_field_id)) list_id);

create function custom.pick_list_get(p_list_id uuid) returns jsonb language sql stable
return (
  select jsonb_build_object('list_id', id, 'list_name', data -> 'name', 'description', data -> 'description',
    'items', store.choices_json(organization_id, id))
  from store.table_in(null, p_list_id));

create function custom.pick_list_for_selection(p_list_id uuid) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('id', item -> 'id', 'label', item -> 'label')), '[]')
  from jsonb_array_elements(custom.pick_list_get(p_list_id) -> 'items') item where item -> 'retired' = 'false');

create function store.is_pick_list(p_table_id uuid) returns boolean language sql stable
return exists (
  select from store.records where (id = p_table_id and data ->> 'kept_for' = 'choices')
    or (table_id = store.field_kernel_id() and store.choices_table_of(data) = p_table_id));

create function custom.pick_list_index(p_organization_id uuid) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('list_id', id, 'list_name', document -> 'name',
    'description', document -> 'description',
    'item_count', store.readable_count(p_organization_id, id)) order by document ->> 'name'), '[]')
  from store.rows_of(p_organization_id, store.table_kernel_id()) where store.is_pick_list(id));

create function custom.pick_list_update(p_list_id uuid, p_list_name text, p_description text, p_items jsonb)
returns jsonb language plpgsql as $$
declare
  list store.records := store.changeable(null, p_list_id);
begin
  if not store.is_pick_list(p_list_id) then
    raise 'This is no pick list.' using errcode = '22023';
  end if;
  update store.records set data = data
    || jsonb_strip_nulls(jsonb_build_object('name', p_list_name, 'description', p_description))
  where id = p_list_id;
  perform store.set_choices(list.organization_id, p_list_id, p_items) where p_items is not null;
  return custom.pick_list_get(p_list_id);
end $$;
