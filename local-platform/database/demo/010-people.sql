-- `pg_temp.demo(…)` reads the constants of `local-platform/demo/`, so that tests and data cannot drift apart.
create function pg_temp.demo(variadic p_path text[]) returns jsonb language sql stable
  as $$ select current_setting('demo.constants')::jsonb #> p_path $$;

create function pg_temp.id_of(p_group text, p_key text) returns uuid language sql stable
  as $$ select (pg_temp.demo(p_group, p_key) ->> 'id')::uuid $$;

insert into auth.users (id, email, name, password_hash, confirmed_at)
select (value ->> 'id')::uuid, value ->> 'email', value ->> 'name', value ->> 'passwordHash', now()
from jsonb_each(pg_temp.demo('people'));

insert into iam.organizations (id, name, slug, abbreviation, color, logo_url, created_by, archived_at)
select (value ->> 'id')::uuid, value ->> 'name', value ->> 'slug', value ->> 'abbreviation', value ->> 'color',
  value ->> 'logo',
  pg_temp.id_of('people', 'ada'), case when (value -> 'archived')::boolean then timestamptz '2025-11-30Z' end
from jsonb_each(pg_temp.demo('organizations'));

-- People joined in the order of the organizations' ids, which makes Northwind everybody's first.
insert into iam.memberships (organization_id, container_id, user_id, role, created_at)
select id, id, pg_temp.id_of('people', member.key), member.value,
  timestamptz '2025-01-01Z' + dense_rank() over (order by id) * interval '1 day'
from jsonb_each(pg_temp.demo('organizations')) organization,
  pg_temp.id_of('organizations', organization.key) id,
  jsonb_each_text(organization.value -> 'members') member;
