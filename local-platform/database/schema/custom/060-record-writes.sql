create function store.add(p_organization_id uuid, p_table_id uuid, p_data jsonb) returns uuid language sql
begin atomic
  insert into store.records (organization_id, table_id, data) values (p_organization_id, p_table_id,
    p_data) returning id;
end;

create function store.written_json(p_id uuid) returns jsonb language sql stable
  return (select jsonb_build_object('id', id, 'version', version) from store.records where id = p_id);

create function custom.record_write(p_organization_id uuid, p_table_id uuid, p_data jsonb)
returns uuid language plpgsql as $$
declare
  defaults jsonb := coalesce((store.table_in(p_organization_id, p_table_id)).data -> 'row_defaults', '{}');
begin
  return store.add(p_organization_id, p_table_id,
    store.patched(p_organization_id, p_table_id, null, '{}', defaults || p_data));
end $$;

create function custom.record_write_many(p_organization_id uuid, p_table_id uuid, p_rows jsonb)
returns jsonb language sql
return (
  select coalesce(jsonb_agg(custom.record_write(p_organization_id, p_table_id, data)), '[]')
  from jsonb_array_elements(p_rows) data);

-- A record that the caller may change. A table or a field takes more than an ordinary record does.
create function store.changeable(p_organization_id uuid, p_id uuid, p_even_archived boolean default false)
returns store.records language plpgsql as $$
declare
  stored store.records := store.record_in(p_organization_id, p_id, null, p_even_archived);
begin
  perform store.seen_record(p_organization_id, p_id, p_even_archived);
  if store.is_kernel(stored.table_id) then
    perform store.require_whole_table(store.table_in(stored.organization_id,
      case stored.table_id when store.table_kernel_id() then p_id
        else (stored.data ->> 'entity_definition_id')::uuid end, true));
  end if;
  return stored;
end $$;

create function custom.record_update(
  p_organization_id uuid, p_record_id uuid, p_patch jsonb, p_expected_version integer default null
)
returns jsonb language plpgsql as $$
declare
  stored store.records := store.changeable(p_organization_id, p_record_id);
begin
  if stored.version <> p_expected_version then
    perform private.refuse_stale_write(p_record_id, stored.version, (
      select coalesce(jsonb_object_agg(key, seen.document -> key), '{}')
      from store.seen_record(p_organization_id, p_record_id) seen, jsonb_object_keys(p_patch) key
      where not seen.hidden ? key and key <> '_op_id'));
  elsif stored.table_id = store.field_kernel_id() then
    raise 'A field is changed as a field, not as a record.' using errcode = '22023';
  end if;
  update store.records set data = case table_id when store.table_kernel_id() then data || (p_patch - '_op_id')
    else store.patched(organization_id, table_id, id, data, p_patch) end
  where id = p_record_id;
  return store.written_json(p_record_id);
end $$;

-- A table takes its records along. They are known by the same `deleted_at` when it comes back.
create function custom.record_delete(p_organization_id uuid, p_record_id uuid) returns jsonb language plpgsql as $$
begin
  perform store.changeable(p_organization_id, p_record_id);
  update store.records set deleted_at = now(), deleted_by = auth.uid()
  where p_record_id in (id, table_id) and deleted_at is null;
  return store.written_json(p_record_id);
end $$;

-- One pass of at most `p_chunk` records. The table itself comes back with the last of them.
create function custom.table_restore(p_organization_id uuid, p_table_id uuid, p_chunk integer)
returns jsonb language plpgsql as $$
declare
  archived store.records := store.table_in(p_organization_id, p_table_id, true);
  waiting uuid[] := array(select id from store.records where table_id = p_table_id and deleted_at = archived.deleted_at
    order by place);
  restored integer := least(cardinality(waiting), p_chunk);
  done boolean := restored = cardinality(waiting);
begin
  perform store.require_whole_table(archived);
  update store.records set deleted_at = null, deleted_by = null
  where deleted_at is not null and (id = any (waiting[:restored]) or (done and id = p_table_id));
  return jsonb_build_object('done', done, 'restored', restored, 'left', cardinality(waiting) - restored);
end $$;

create function custom.record_restore(p_organization_id uuid, p_record_id uuid) returns jsonb language plpgsql as $$
declare
  stored store.records := store.changeable(p_organization_id, p_record_id, true);
begin
  if stored.table_id = store.table_kernel_id() then
    perform custom.table_restore(p_organization_id, p_record_id, null);
  else
    perform store.table_in(p_organization_id, stored.table_id) where not store.is_kernel(stored.table_id);
    update store.records set deleted_at = null, deleted_by = null, data = data - '_merged_into'
    where id = p_record_id and deleted_at is not null;
  end if;
  return store.written_json(p_record_id);
end $$;

create function custom.record_change_many(p_organization_id uuid, p_table_id uuid, p_changes jsonb)
returns jsonb language plpgsql as $$
declare
  change jsonb;
  changed_id uuid;
  written jsonb := '[]';
begin
  for change in select jsonb_array_elements(p_changes) loop
    if change ->> 'op' = 'insert' then
      changed_id := custom.record_write(p_organization_id, p_table_id, change -> 'data');
    else
      changed_id := (store.record_in(p_organization_id, (change ->> 'record_id')::uuid, p_table_id)).id;
      perform case change ->> 'op'
        when 'update' then custom.record_update(p_organization_id, changed_id, change -> 'patch',
          (change ->> 'expected_version')::integer)
        else custom.record_delete(p_organization_id, changed_id) end;
    end if;
    written := written || store.written_json(changed_id);
  end loop;
  return written;
end $$;

-- What a relation holds once it points at these records as well.
create function store.linking(p_field jsonb, p_document jsonb, p_id uuid) returns jsonb language sql stable
return jsonb_build_object(p_field ->> 'key', case when p_field -> 'multi' = 'true'
  then store.items(p_document -> (p_field ->> 'key')) || to_jsonb(p_id) else to_jsonb(p_id) end);

-- A child's `role` is the parent's relation field that holds it. An edge `{from, to, role}` makes one written record
-- point at another, each named "parent" or by its index among the children.
create function custom.record_write_graph(
  p_organization_id uuid, p_table_id uuid, p_parent jsonb, p_edges jsonb, p_children jsonb
)
returns jsonb language plpgsql as $$
declare
  parent jsonb := p_parent;
  ids jsonb := '{}';
  child record;
  edge jsonb;
  field jsonb;
  written store.records;
begin
  perform store.table_in(p_organization_id, p_table_id);
  for child in select value, n - 1 as index from jsonb_array_elements(p_children) with ordinality children (value, n)
    order by value -> 'position', n
  loop
    field := store.known_field(store.fields_of(p_table_id), child.value ->> 'role');
    ids := ids || jsonb_build_object(child.index, custom.record_write(p_organization_id,
      coalesce(child.value ->> 'table_id', field ->> 'relation_target')::uuid, child.value -> 'data'));
    parent := parent || store.linking(field, parent, (ids ->> child.index::text)::uuid);
  end loop;
  ids := ids || jsonb_build_object('parent', custom.record_write(p_organization_id, p_table_id, parent));
  for edge in select jsonb_array_elements(p_edges) loop
    if not (ids ? (edge ->> 'from') and ids ? (edge ->> 'to')) is true then
      raise 'An edge names a record that this call does not write.' using errcode = '22023';
    end if;
    written := store.record_in(p_organization_id, (ids ->> (edge ->> 'from'))::uuid);
    perform custom.record_update(p_organization_id, written.id, store.linking(
      store.known_field(store.fields_of(written.table_id), edge ->> 'role'), written.data,
        (ids ->> (edge ->> 'to'))::uuid));
  end loop;
  return jsonb_build_object('id', ids -> 'parent', 'children',
    (select coalesce(jsonb_agg(value order by key::integer), '[]') from jsonb_each(ids - 'parent')));
end $$;

-- The relation fields, of whatever tables, that point at this one.
create function store.fields_pointing_at(p_table_id uuid) returns setof store.records language sql stable
begin atomic
  select field.* from store.records field join store.records home
    on home.id::text = field.data ->> 'entity_definition_id'
  where field.table_id = store.field_kernel_id() and field.data ->> 'relation_target' = p_table_id::text
    and field.deleted_at is null and home.deleted_at is null order by field.place;
end;

-- The winner takes the values that it lacks and the links to the loser, which is archived.
create function custom.migrate_merge(p_organization_id uuid, p_winner_id uuid, p_loser_id uuid, p_note text)
returns jsonb language plpgsql as $$
declare
  winner store.records := store.changeable(p_organization_id, p_winner_id);
  loser store.records := store.changeable(p_organization_id, p_loser_id);
  key text;
  field store.records;
begin
  if winner.id = loser.id or winner.table_id <> loser.table_id or store.is_kernel(winner.table_id) then
    raise 'Only two records of one table can be merged.' using errcode = '22023';
  end if;
  update store.records set data = loser.data || data where id = winner.id;
  for field in select * from store.fields_pointing_at(winner.table_id) loop
    key := field.data ->> 'key';
    update store.records set data = data || jsonb_build_object(key, case jsonb_typeof(data -> key)
      when 'array' then ((data -> key) - loser.id::text - winner.id::text) || to_jsonb(winner.id)
        else to_jsonb(winner.id) end)
    where table_id::text = field.data ->> 'entity_definition_id' and data -> key @> to_jsonb(loser.id);
  end loop;
  update store.records set deleted_at = now(), deleted_by = auth.uid(),
    data = data || jsonb_build_object('_merged_into', jsonb_build_object('id', winner.id, 'note', p_note))
  where id = loser.id;
  return store.written_json(winner.id);
end $$;
