-- The sites of companies: sections in five layers, the items that a company places in them, and page files. Nobody
-- reads these tables themselves. The functions run as their owner, and tell each viewer what is open to them.

create table site.spaces (
  organization_id uuid primary key references iam.organizations,
  time_zone text not null default 'UTC',
  -- As the look of the site, and of its portals, is read.
  style jsonb not null default '{}',
  contact jsonb not null default '{}',
  links jsonb not null default '[]',
  website text,
  map_address text,
  booking jsonb,
  services jsonb not null default '[]',
  consult_service_id text,
  made_with_shown boolean not null default true
);

create table site.pages (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  -- The platform's template that the page began as. Until it is customized, it has no file of its own.
  template_key text,
  customized boolean not null default true,
  compiled jsonb,
  css text,
  version integer not null default 1,
  updated_at timestamptz not null default now()
);

-- Those of every page: `header`, `footer`, and screens such as `system:not_found`.
create table site.frame_files (
  organization_id uuid references iam.organizations,
  key text,
  page_id uuid not null references site.pages on delete cascade,
  primary key (organization_id, key)
);

create table site.sections (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  path text not null,
  label text not null,
  layer text not null,
  audience text not null default 'public'
    check (audience in ('public', 'identified', 'clients', 'members', 'people', 'admins')),
  -- For the audience "people".
  people uuid[] not null default '{}',
  listed boolean not null default true,
  menu_style text not null default 'sidebar' check (menu_style in ('sidebar', 'header')),
  purpose text,
  sort_order integer not null default 0,
  style jsonb not null default '{}',
  unique (organization_id, path)
);

create table site.placements (
  id uuid primary key default gen_random_uuid(),
  section_id uuid not null references site.sections on delete cascade,
  -- The last segment of its path.
  slug text not null,
  title text not null,
  summary text,
  icon text,
  item_kind text not null,
  -- Of a `space`: its page.
  item_id uuid,
  -- It is what the section shows at its own path.
  is_front boolean not null default false,
  -- Its pages are read with this value alone.
  unlock text,
  sort_order integer not null default 0,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (section_id, slug)
);
create unique index on site.placements (section_id) where is_front;

-- Pages inside a placed item.
create table site.frame_pages (
  id uuid primary key default gen_random_uuid(),
  placement_id uuid not null references site.placements on delete cascade,
  parent_id uuid references site.frame_pages on delete cascade,
  -- Below the placement's own path.
  path text not null,
  title text not null,
  page_id uuid references site.pages on delete set null,
  sort_order integer not null default 0,
  unique (placement_id, path)
);

-- What came in through a form.
create table site.form_entries (
  id uuid primary key default gen_random_uuid(),
  placement_id uuid not null references site.placements on delete cascade,
  user_id uuid references auth.users on delete cascade,
  title text not null,
  line text,
  status text,
  created_at timestamptz not null default now()
);

create function site.role_in(p_organization_id uuid) returns text language sql stable security definer
  return (select role from iam.organization_member where organization_id = p_organization_id and user_id = auth.uid());

create function site.is_admin(p_organization_id uuid) returns boolean language sql stable
  return coalesce(site.role_in(p_organization_id) in ('owner', 'admin'), false);

create function site.is_open(p_section site.sections) returns boolean language sql stable
return case p_section.audience
  when 'public' then true
  when 'identified' then auth.uid() is not null
  when 'clients' then site.role_in(p_section.organization_id) is not null
    or exists (select from store.client_tables() where organization_id = p_section.organization_id)
  when 'members' then site.role_in(p_section.organization_id) is not null
  when 'people' then coalesce(auth.uid() = any (p_section.people), false)
  else site.is_admin(p_section.organization_id) end;

create function site.join_path(p_base text, p_rest text) returns text language sql immutable
return case when p_rest = '' then p_base else rtrim(p_base, '/') || '/' || p_rest end;

create function site.placement_json(p_section site.sections, p_placement site.placements)
returns jsonb language sql stable
return jsonb_build_object('id', p_placement.id, 'title', p_placement.title, 'item_kind', p_placement.item_kind,
  'item_id', p_placement.item_id, 'sort_order', p_placement.sort_order, 'can_open', true,
  'path', case when p_placement.is_front then p_section.path else site.join_path(p_section.path, p_placement.slug) end);

-- Of a section that is closed to the viewer, only its door is told.
create function site.section_json(p_section site.sections) returns jsonb language sql stable
return (
  select jsonb_build_object('id', p_section.id, 'path', p_section.path, 'label', p_section.label,
    'layer', p_section.layer, 'audience', p_section.audience, 'sort_order', p_section.sort_order,
    'listed', p_section.listed and open, 'can_open', open, 'placements', case when open then (
      select coalesce(jsonb_agg(site.placement_json(p_section, placement) order by sort_order, title), '[]')
      from site.placements placement where section_id = p_section.id) else '[]' end)
  from site.is_open(p_section) open);

create function iam.org_sections_list(p_org uuid) returns jsonb language sql stable security definer
return (
  select coalesce(jsonb_agg(site.section_json(section) order by sort_order, path), '[]')
  from site.sections section
  where organization_id = p_org
    and (site.is_open(section) or path in ('/portal', '/workspace', '/studio', '/account')));
