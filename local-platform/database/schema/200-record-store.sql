-- The record store. Everything in it is a record with one JSON document: an organization's tables are the records
-- of the table kernel, their fields those of the field kernel. Pages reach it only through the functions of the
-- schema `custom`, which run as their caller, so that the row rule holds in them.

create function store.table_kernel_id() returns uuid language sql immutable
  return '11111111-0000-4000-8000-000000000001'::uuid;

create function store.field_kernel_id() returns uuid language sql immutable
  return '11111111-0000-4000-8000-000000000002'::uuid;

create table store.records (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  table_id uuid not null,
  data jsonb not null check (jsonb_typeof(data) = 'object'),
  version integer not null default 1,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_by uuid,
  updated_at timestamptz not null default now(),
  deleted_at timestamptz,
  deleted_by uuid
);
create index on store.records (table_id, created_at, id);
call private.open_to_members('store.records', 'select, insert, update, delete');
create trigger stamp before update on store.records for each row execute function private.stamp_update();

-- Without this, a member of one organization could write into the table, and so onto the topic, of another.
create function store.guard_table() returns trigger language plpgsql as $$
declare
  home uuid := case new.table_id
    when store.field_kernel_id() then (new.data ->> 'entity_definition_id')::uuid else new.table_id end;
begin
  if new.table_id <> store.table_kernel_id() and not exists (
    select from store.records
    where id = home and table_id = store.table_kernel_id() and organization_id = new.organization_id
  ) then
    raise 'This organization has no table %.', home using errcode = '23503';
  end if;
  return new;
end $$;
create trigger known_table before insert on store.records for each row execute function store.guard_table();

-- Every version that a record has left behind.
create table store.revisions (
  record_id uuid references store.records on delete cascade,
  version integer,
  data jsonb not null,
  written_by uuid,
  written_at timestamptz not null,
  primary key (record_id, version)
);
alter table store.revisions enable row level security;
create policy members on store.revisions using (exists (select from store.records where id = record_id));
grant select on store.revisions to authenticated;

create function store.keep_revision() returns trigger language plpgsql security definer as $$
begin
  insert into store.revisions values (old.id, old.version, old.data, coalesce(old.updated_by, old.created_by), old.updated_at);
  return null;
end $$;
create trigger revision after update on store.records for each row execute function store.keep_revision();

create function store.broadcast_changes() returns trigger language plpgsql as $$
declare
  change record;
begin
  for change in execute format($query$
    select
      case table_id when store.table_kernel_id() then id::text
        when store.field_kernel_id() then data ->> 'entity_definition_id' else table_id::text end as about,
      case table_id when store.table_kernel_id() then 'table'
        when store.field_kernel_id() then 'field' else 'record' end as kind,
      case op when 'archived' then 'deleted' else op end as op,
      array_agg(id) as ids
    from (%s) changes group by 1, 2, 3 $query$, realtime.changes_query(tg_op))
  loop
    perform realtime.send('custom:table:' || change.about, 'records.changed', jsonb_build_object(
      'kind', change.kind, 'op', change.op, 'op_id', left(private.request_header('x-orvek-op-id'), 200),
      'record_ids', case when change.kind = 'record' then realtime.named_ids(change.ids) end));
  end loop;
  return null;
end $$;
call realtime.after_writes('store.records', 'store.broadcast_changes()');
