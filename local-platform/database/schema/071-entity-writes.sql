-- The quoted names of the columns that the values set, joined by commas. Null when they set none.
create function private.entity_written_columns(p_token text, p_values jsonb) returns text language plpgsql stable as $$
declare
  refused text := (
    select min(name) from jsonb_object_keys(p_values) name
    where name not in (select key from private.entity_columns(p_token) where writable));
begin
  if refused is not null then
    raise 'The entity type "%" has no column "%" that can be written.', p_token, refused using errcode = '22023';
  end if;
  return (select string_agg(quote_ident(name), ', ') from jsonb_object_keys(p_values) name);
end $$;

create function platform.entity_insert(p_entity_type text, p_organization_id uuid, p_rows jsonb)
returns jsonb language plpgsql as $$
declare
  given jsonb;
  new_id uuid;
  ids uuid[] := '{}';
begin
  perform private.require_member(p_organization_id);
  -- Row by row, so that a column which one row leaves out gets its default there.
  for given in select jsonb_array_elements(p_rows) loop
    new_id := coalesce((given ->> 'id')::uuid, gen_random_uuid());
    execute format('insert into %1$s (%2$s) select %2$s from jsonb_populate_record(null::%1$s, $1)',
      private.entity_table(p_entity_type),
      concat_ws(', ', 'id, organization_id', private.entity_written_columns(p_entity_type, given - 'id')))
    using given || jsonb_build_object('id', new_id, 'organization_id', p_organization_id);
    ids := ids || new_id;
  end loop;
  return platform.entity_get(p_entity_type, ids);
end $$;

-- Without a base version it overwrites.
create function platform.entity_update(p_entity_type text, p_id uuid, p_patch jsonb, p_base_version integer default null)
returns jsonb language plpgsql as $$
declare
  held jsonb := platform.entity_get(p_entity_type, array[p_id]) -> 'rows' -> 0;
  written text := private.entity_written_columns(p_entity_type, p_patch);
begin
  if held is null then
    perform private.refuse_missing_record(p_id);
  elsif held ->> 'deleted_at' is not null then
    perform private.refuse_archived_record(p_id);
  elsif (held ->> 'version')::integer <> p_base_version then
    perform private.refuse_stale_write(p_id, (held ->> 'version')::integer,
      (select coalesce(jsonb_object_agg(key, held -> key), '{}') from jsonb_each(p_patch) where value <> held -> key));
  elsif written is not null then
    execute format('update %1$s set (%2$s) = (select %2$s from jsonb_populate_record(null::%1$s, $1)) where id = $2',
      private.entity_table(p_entity_type), written) using p_patch, p_id;
  end if;
  return platform.entity_get(p_entity_type, array[p_id]);
end $$;

create function private.entity_set_archived(p_token text, p_ids uuid[], p_archived boolean)
returns jsonb language plpgsql as $$
declare
  held jsonb := platform.entity_get(p_token, p_ids) -> 'rows';
begin
  perform private.refuse_missing_record(id) from unnest(p_ids) id
  where not held @> jsonb_build_array(jsonb_build_object('id', id));
  execute format('update %s set deleted_at = case when $2 then now() end where id = any ($1) and (deleted_at is null) = $2',
    private.entity_table(p_token)) using p_ids, p_archived;
  return platform.entity_get(p_token, p_ids);
end $$;

create function platform.entity_archive(p_entity_type text, p_ids uuid[]) returns jsonb language sql
  return private.entity_set_archived(p_entity_type, p_ids, true);

create function platform.entity_unarchive(p_entity_type text, p_ids uuid[]) returns jsonb language sql
  return private.entity_set_archived(p_entity_type, p_ids, false);
