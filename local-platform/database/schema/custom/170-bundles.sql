-- A bundle answers the first reads of a page in one call. A client finds a part by its door and its very arguments.

-- What a reading door of this schema answers for these arguments, or why it refuses.
create function store.part(p_door text, p_args jsonb) returns jsonb language plpgsql stable as $$
declare
  part jsonb := jsonb_build_object('door', p_door, 'args', p_args);
  answer jsonb;
begin
  execute format('select to_jsonb(custom.%I(%s))', p_door, (
    select string_agg(format('%I => %L', key, case jsonb_typeof(value)
      when 'array' then array(select jsonb_array_elements_text(value))::text else value #>> '{}' end), ', ')
    from jsonb_each(p_args)))
  into answer;
  return part || jsonb_build_object('data', answer);
exception when others then
  return part || jsonb_build_object('error', jsonb_build_object('code', sqlstate, 'message', sqlerrm));
end $$;

create function custom.table_page_bundle(p_organization_id uuid, p_table_id uuid, p_view_id uuid default null)
returns jsonb language sql stable
return (
  select jsonb_build_object('parts', jsonb_agg(store.part(door, args)))
  from jsonb_build_object('p_organization_id', p_organization_id) here,
    lateral (select here || jsonb_build_object('p_table_id', p_table_id) as of_table) shared,
    lateral (values
      ('table_kernel_id', '{}'),
      ('read_records_by_ids', here
        || jsonb_build_object('p_table_id', store.table_kernel_id(), 'p_record_ids', array[p_table_id])),
      ('my_levels', here || jsonb_build_object('p_type', 'record', 'p_ids', array[p_table_id])),
      ('applicable_fields', of_table || '{"p_record_type": "*"}'),
      ('views', of_table),
      ('view_look_read', of_table),
      ('table_decorations', of_table),
      ('row_actions', of_table),
      ('reverse_columns', of_table),
      ('record_change_actions', of_table),
      ('grid_layout', of_table || jsonb_build_object('p_view_id', p_view_id)),
      ('io_imports', of_table || '{"p_limit": 10}')) parts (door, args));

create function custom.record_page_bundle(p_organization_id uuid, p_record_id uuid) returns jsonb language sql stable
return (
  select jsonb_build_object('parts',
    jsonb_agg(store.part(door, jsonb_build_object('p_organization_id', p_organization_id) || args)))
  from (values
    ('read_record', jsonb_build_object('p_record_id', p_record_id)),
    ('record_history', jsonb_build_object('p_record_id', p_record_id)),
    ('computed_provenance', jsonb_build_object('p_record_id', p_record_id)),
    ('record_headers', jsonb_build_object('p_ids', array[p_record_id])),
    ('my_levels', jsonb_build_object('p_type', 'record', 'p_ids', array[p_record_id]))) parts (door, args));
