create table web.apps (
  id text primary key,
  position integer generated always as identity,
  name text not null,
  kind text not null,
  organization_id uuid references iam.organizations,
  start_page text not null default 'plain',
  icon text,
  chat boolean not null default false,
  draft boolean not null default false,
  published boolean not null default true,
  suggestion text unique,
  revision integer not null default 1
);

create table web.app_people (
  app_id text references web.apps on delete cascade,
  user_id uuid references auth.users on delete cascade,
  section text not null,
  primary key (app_id, user_id)
);

-- Pictures lie on the web site, whose host is a sister of the database's.
create function web.with_pictures(p_style jsonb) returns jsonb language sql stable
return p_style - '{logo_path, cover_path}'::text[] || coalesce((
  select jsonb_object_agg(replace(picture.key, '_path', '_url'),
    'https://' || regexp_replace(private.request_header('host'), '^\w+', 'www') || picture.value)
  from jsonb_each_text(p_style) picture where picture.key in ('logo_path', 'cover_path')), '{}');
