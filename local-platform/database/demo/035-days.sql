-- The dates of companies' sites and portals count from the moment at which the platform starts, or every week on them
-- would soon be empty. They are written for one fixed moment, and moved whenever the platform starts.
create table private.demo_moment (at timestamptz not null);
insert into private.demo_moment values ('2026-01-07T12:00Z');

-- What is moved. `keys` are the fields of a record that hold dates.
create table private.demo_dated (id uuid primary key, keys text[] not null default '{}');

create function private.moved_date(p_date jsonb, p_days integer) returns jsonb language sql stable
return case when length(p_date #>> '{}') = 10 then to_jsonb((p_date #>> '{}')::date + p_days)
  else to_jsonb((p_date #>> '{}')::timestamptz + p_days * interval '1 day') end;

create function private.count_demo_dates_from_now() returns void language plpgsql as $$
declare
  since interval;
  days integer;
begin
  select now() - at, now()::date - at::date into since, days from private.demo_moment;
  if days = 0 then
    return;
  end if;
  -- Nobody has changed these rows, so no version rises and no page is told.
  perform set_config('session_replication_role', 'replica', true);
  update store.records r set created_at = created_at + since, updated_at = updated_at + since,
    data = data || coalesce((select jsonb_object_agg(key, private.moved_date(r.data -> key, days))
      from unnest(dated.keys) key where r.data ? key), '{}')
  from private.demo_dated dated where dated.id = r.id;
  update store.comments set created_at = created_at + since where id in (select id from private.demo_dated);
  update store.payments set created_at = created_at + since where id in (select id from private.demo_dated);
  update store.record_files set created_at = created_at + since where id in (select id from private.demo_dated);
  update site.form_entries set created_at = created_at + since where id in (select id from private.demo_dated);
  update site.signatures set created_at = created_at + since where id in (select id from private.demo_dated);
  update site.placements set created_at = created_at + since, updated_at = updated_at + since
    where id in (select id from private.demo_dated);
  update private.demo_moment set at = now();
end $$;

create function pg_temp.hours_ago(p_hours numeric) returns timestamptz language sql stable
  as $$ select at - p_hours * interval '1 hour' from private.demo_moment $$;

create function pg_temp.day(p_days integer) returns date language sql stable
  as $$ select at::date + p_days from private.demo_moment $$;
