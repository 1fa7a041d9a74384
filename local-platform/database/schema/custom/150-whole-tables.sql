-- Work on a table as a whole: what depends on it, moving it, copying it, and filling in its defaults.

create function store.named_json(p_record store.records) returns jsonb language sql stable
  return jsonb_build_object('id', p_record.id, 'name', p_record.data -> 'name', 'version', p_record.version,
    'organization_id', p_record.organization_id);

create function store.organization_json(p_organization_id uuid) returns jsonb language sql stable
  return (select jsonb_build_object('id', id, 'name', name, 'slug', slug) from store.organization(p_organization_id));

create function custom.table_used_by(p_organization_id uuid, p_table_id uuid) returns jsonb language sql stable
begin atomic
  select store.table_in(p_organization_id, p_table_id);
  select coalesce(jsonb_agg(to_jsonb(uses) || jsonb_build_object('on_table_name', home.data -> 'name')), '[]') from (
    select case when data ->> 'type' = 'list' then 'choices' else 'relation' end as kind, id, data ->> 'label' as label,
      (data ->> 'entity_definition_id')::uuid as on_table_id,
      case when data ->> 'type' = 'list' then 'takes its choices from it' else 'points at its records' end as how
    from store.records
    where table_id = store.field_kernel_id() and deleted_at is null
      and p_table_id::text in (data ->> 'relation_target', store.choices_table_of(data)::text)
    union all select kind, id, name, table_id, 'filters its records' from store.views where table_id = p_table_id
    union all select 'form', id, title, table_id, 'adds records to it' from store.forms where table_id = p_table_id
  ) uses join store.records home on home.id = uses.on_table_id and home.deleted_at is null;
end;

-- A table and the lists of its choices, which move with it. A list of another organization is not this one's to move.
create function store.moving_tables(p_table_id uuid) returns uuid[] language sql stable
return p_table_id || array(
  select list.id from store.records list
  where list.table_id = store.table_kernel_id()
    and list.organization_id = (select organization_id from store.records where id = p_table_id)
    and list.id in (select store.choices_table_of(field) from jsonb_array_elements(store.fields_of(p_table_id)) field));

-- A link between a moving table and one that stays would cross organizations, so it holds the table where it is.
create function custom.table_home(p_table_id uuid) returns jsonb language sql stable
return (
  select jsonb_build_object('table', store.named_json(home),
    'organization', store.organization_json(home.organization_id),
    'may_move', why_not is null, 'why_not', why_not, 'held_by', held_by,
    'destinations', (
      select coalesce(jsonb_agg(store.organization_json(o.id)
        || jsonb_build_object('role', m.role, 'ok', o.archived_at is null,
        'why', case when o.archived_at is not null then 'This organization is archived.' end) order by o.name), '[]')
      from iam.organization_member m join iam.organizations o on o.id = m.organization_id
      where m.user_id = auth.uid() and o.id <> home.organization_id),
    'carries', jsonb_build_object('fields', jsonb_array_length(store.fields_of(home.id)),
      'choice_lists', cardinality(moving) - 1,
      'records', store.readable_count(home.organization_id, home.id), 'links_across', cardinality(held_by),
      'in_trash', (select count(*) from store.rows_of(home.organization_id, home.id, null, true) where not locked)))
  from store.records home, store.moving_tables(home.id) moving,
    lateral (select array(
      select field.data ->> 'label' from store.records field,
        coalesce((field.data ->> 'relation_target')::uuid, store.choices_table_of(field.data)) target
      where field.table_id = store.field_kernel_id() and field.deleted_at is null
        and ((field.data ->> 'entity_definition_id')::uuid = any (moving)) <> (target = any (moving))
      order by field.place) as held_by) links,
    lateral (select case when store.level_in(home.organization_id) <> 'admin' then 'Only an admin can move a table.'
      when held_by <> '{}' then 'It is linked with tables that would stay behind.' end as why_not) verdict
  where home.id = p_table_id and home.table_id = store.table_kernel_id() and home.deleted_at is null);

create function custom.table_move(p_table_id uuid, p_to_organization_id uuid, p_expected_version integer)
returns jsonb language plpgsql as $$
declare
  home store.records := store.table_in(null, p_table_id);
  facts jsonb := custom.table_home(p_table_id);
  moving uuid[] := store.moving_tables(p_table_id);
begin
  perform custom.store_is_open(home.organization_id), custom.store_is_open(p_to_organization_id);
  if home.version <> p_expected_version then
    perform private.refuse_stale_write(p_table_id, home.version, '{}');
  elsif facts -> 'may_move' = 'false' then
    raise '%', facts ->> 'why_not' using errcode = '55000';
  elsif custom.table_find(p_to_organization_id, home.data ->> 'slug', null) ? 'document' then
    raise 'That organization has a table "%" already.', home.data ->> 'slug' using errcode = '23505';
  end if;
  update store.records set organization_id = p_to_organization_id
  where id = any (moving) or table_id = any (moving)
    or (table_id = store.field_kernel_id() and data ->> 'entity_definition_id' = any (moving::text[]));
  update store.views set organization_id = p_to_organization_id where table_id = p_table_id;
  update store.forms set organization_id = p_to_organization_id where table_id = p_table_id;
  update store.imports set organization_id = p_to_organization_id where table_id = p_table_id;
  return jsonb_build_object('moved', true, 'table', facts -> 'table', 'from', facts -> 'organization',
    'to', store.organization_json(p_to_organization_id), 'carried', facts -> 'carries');
end $$;

-- A copy under way, and the records that it still has to take.
create table store.copies (
  table_id uuid primary key references store.records on delete cascade,
  organization_id uuid not null references iam.organizations,
  from_table_id uuid not null references store.records on delete cascade,
  with_records boolean not null,
  total integer not null,
  waiting uuid[] not null
);
call private.open_to_members('store.copies', 'select, insert, update');

create function store.copy_json(p_copy store.copies) returns jsonb language sql stable
return (
  select jsonb_build_object('duplicated', true, 'status', case p_copy.waiting when '{}' then 'done'
    else 'copying' end, 'step',
   'records',  'table', store.named_json(store.table_in(null, p_copy.table_id)), 'from',
      store.named_json(store.table_in(null, p_copy.from_table_id, true)),
    'organization', store.organization_json(p_copy.organization_id),
    'progress', jsonb_build_object('fields', jsonb_build_object('done', fields, 'total', fields),
      'records', case when p_copy.with_records
      then jsonb_build_object('done', p_copy.total - cardinality(p_copy.waiting), 'total', p_copy.total) end),
    'copied', jsonb_build_object('fields', fields, 'with_records', p_copy.with_records,
      'records', (select count(*) from store.records where table_id = p_copy.table_id)),
    'left_behind', jsonb_build_object('views_not_copied',
      array(select name from store.views where table_id = p_copy.from_table_id and kind = 'view')))
  from jsonb_array_length(store.fields_of(p_copy.table_id)) fields);

-- The first pass makes the table and its fields. The copy shares the lists of choices, and takes no views.
create function custom.table_duplicate(p_organization_id uuid, p_table_id uuid, p_name text, p_with_records boolean)
returns jsonb language plpgsql as $$
declare
  original store.records := store.table_in(p_organization_id, p_table_id);
  waiting uuid[] := array(select id from store.rows_of(p_organization_id, p_table_id) where p_with_records);
  job store.copies;
begin
  perform store.require_whole_table(original);
  job.table_id := store.add(p_organization_id, store.table_kernel_id(),
    original.data - 'slug' || jsonb_build_object('name', coalesce(p_name, (original.data ->> 'name') || ' copy')));
  perform store.add(p_organization_id, store.field_kernel_id(), field - 'id'
    || jsonb_build_object('entity_definition_id', job.table_id))
  from jsonb_array_elements(store.fields_of(p_table_id)) field;
  insert into store.copies values (job.table_id, p_organization_id, p_table_id, p_with_records, cardinality(waiting),
    waiting)
  returning * into job;
  return store.copy_json(job);
end $$;

create function custom.table_duplicate_continue(p_table_id uuid) returns jsonb language plpgsql as $$
declare
  per_pass constant integer := 1000;
  job store.copies := (select one from store.copies one where table_id = p_table_id);
  -- The copy has no field that could withhold these.
  retired text[] := array(select jsonb_array_elements(store.retired_fields_of(job.from_table_id)) ->> 'key');
begin
  perform store.require_whole_table(store.table_in(null, p_table_id));
  if job.table_id is null then
    raise 'This table is no copy.' using errcode = '22023';
  end if;
  insert into store.records (organization_id, table_id, data)
  select job.organization_id, job.table_id, data - retired from store.records
  where id in (select unnest(job.waiting[:per_pass])) and deleted_at is null order by place;
  update store.copies set waiting = waiting[per_pass + 1:] where table_id = p_table_id returning * into job;
  return store.copy_json(job);
end $$;

-- One pass that gives records the defaults which they lack. `p_after` is the `next_after` of the pass before.
create function custom.table_row_defaults_apply(p_organization_id uuid, p_table_id uuid, p_after bigint)
returns jsonb language plpgsql as $$
declare
  per_pass constant integer := 500;
  defaults jsonb := store.table_member(p_organization_id, p_table_id, 'row_defaults', '{}');
  seen record;
  looked_at integer := 0;
  changed integer := 0;
  kept_by_hand integer := 0;
begin
  perform store.require_whole_table(store.table_in(p_organization_id, p_table_id));
  for seen in
    select id, place, document, store.without_keys(defaults, document) as lacking
    from store.rows_of(p_organization_id, p_table_id)
    where place > coalesce(p_after, 0) order by place limit per_pass
  loop
    looked_at := looked_at + 1;
    if seen.lacking <> '{}' then
      perform custom.record_update(p_organization_id, seen.id, seen.lacking);
      changed := changed + 1;
    elsif not seen.document @> defaults then
      kept_by_hand := kept_by_hand + 1;
    end if;
  end loop;
  return jsonb_build_object('seen', looked_at, 'changed', changed, 'kept_by_hand', kept_by_hand,
    'done', looked_at < per_pass,
    'next_after', case when looked_at = per_pass then seen.place end);
end $$;
