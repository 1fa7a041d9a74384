-- What every write has in common: its refusals and its stamps.

create function private.refuse_stale_write(p_record_id uuid, p_current_version integer, p_contested_fields jsonb)
returns void language plpgsql as $$
begin
  raise 'This record was changed by somebody else since it was read.' using errcode = 'PT409',
    detail = jsonb_build_object(
      'record_id', p_record_id, 'current_version', p_current_version, 'contested_fields', p_contested_fields);
end $$;

create function private.refuse_archived_record(p_record_id uuid) returns void language plpgsql as $$
begin
  raise 'This record is archived.' using errcode = '02000',
    detail = jsonb_build_object('archived', true, 'record_id', p_record_id);
end $$;

create function private.refuse_missing_record(p_record_id uuid) returns void language plpgsql as $$
begin
  raise 'There is no record %.', p_record_id using errcode = '02000';
end $$;

-- It sees only the caller's own organizations, so a stranger learns nothing: the row rule refuses that write.
create function private.guard_archived_organization() returns trigger language plpgsql as $$
declare
  -- Both, so that no row is moved out of an archived organization either.
  organization uuid := (select id from iam.organizations
    where id in (new.organization_id, old.organization_id) and archived_at is not null limit 1);
begin
  if auth.uid() is not null and organization is not null then
    raise 'This organization is archived, so nothing in it can be changed.'
      using detail = jsonb_build_object('archived_organization_id', organization);
  end if;
  return coalesce(new, old);
end $$;

create function private.stamp_update() returns trigger language plpgsql as $$
begin
  new.version := old.version + 1;
  new.updated_at := now();
  new.updated_by := auth.uid();
  return new;
end $$;

-- Lets an organization's members do what is granted on a table, unless the organization is archived.
create procedure private.open_to_members(p_table regclass, p_privileges text) language plpgsql as $$
begin
  execute format('alter table %s enable row level security', p_table);
  execute format('create policy members on %s using (organization_id in (select iam.my_orgs()))', p_table);
  execute format('grant %s on %s to authenticated', p_privileges, p_table);
  execute format('create trigger archived_organization before insert or update or delete on %s
    for each row execute function private.guard_archived_organization()', p_table);
end $$;
