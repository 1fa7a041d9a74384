-- What pages of a site say of the company and of the viewer's own things with it.

create table site.signatures (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  user_id uuid not null references auth.users on delete cascade,
  title text not null,
  status text not null,
  created_at timestamptz not null default now()
);

-- The tables that a company counts on its board.
create table site.numbers (
  organization_id uuid not null references iam.organizations,
  sort_order integer,
  table_id uuid references store.records on delete cascade,
  source text not null default 'table' check (source in ('table', 'appointments')),
  title text not null,
  -- The page where it is looked after.
  path text,
  status_field text,
  -- How its tile is called, and the field that it adds up.
  label text,
  hint text,
  meaning text,
  unit text,
  sum_field text,
  -- Its open amounts count as owed.
  is_owed boolean not null default false,
  primary key (organization_id, sort_order)
);

create function site.zone_of(p_organization_id uuid) returns text language sql stable
  return (select time_zone from site.spaces where organization_id = p_organization_id);

create function site.number_json(p_number site.numbers) returns jsonb language sql stable
return (
  with zoned as (
    select date_trunc('week', now() at time zone zone) as this_week, zone
    from site.zone_of(p_number.organization_id) zone
  ), counted as (
    select r.data,
      (extract(epoch from this_week - date_trunc('week', r.created_at at time zone zone)) / 604800)::integer
        as weeks_ago,
      (r.created_at at time zone zone)::date = (now() at time zone zone)::date as is_today
    from store.records r, zoned where r.table_id = p_number.table_id and r.deleted_at is null
  )
  select jsonb_strip_nulls(jsonb_build_object(
    'table_id', case when p_number.source = 'table' then p_number.table_id end, 'source', p_number.source,
    'title', p_number.title, 'path', p_number.path, 'label', p_number.label, 'hint', p_number.hint,
    'meaning', p_number.meaning, 'unit', p_number.unit,
    'value', case when p_number.sum_field is not null
      -- Money counts in cents.
      then (select round(
          sum((data ->> p_number.sum_field)::numeric) * case p_number.unit when 'money' then 100 else 1 end)
        from counted)
      when p_number.label is not null then (select count(*) from counted) end,
    'total', (select count(*) from counted),
    'this_week', (select count(*) from counted where weeks_ago = 0),
    'last_week', (select count(*) from counted where weeks_ago = 1),
    'today', (select count(*) from counted where is_today),
    'weeks', (
      select jsonb_agg((select count(*) from counted where counted.weeks_ago = week.ago) order by week.ago desc)
      from generate_series(0, 7) week (ago)),
    'statuses', (
      select coalesce(jsonb_agg(jsonb_build_object('label', label, 'count', count) order by count desc, label), '[]')
      from (select data ->> p_number.status_field as label, count(*) as count from counted
        where p_number.status_field is not null group by 1) statuses),
    'empty', not exists (select from counted))));

create function site.board_json(p_organization_id uuid) returns jsonb language sql stable
return (
  select jsonb_build_object(
    'week_start', date_trunc('week', now() at time zone site.zone_of(p_organization_id))::date,
    'tables', coalesce(jsonb_agg(site.number_json(number) order by sort_order), '[]'),
    'owed_tables', coalesce(jsonb_agg(table_id order by sort_order) filter (where is_owed), '[]'),
    'is_admin', site.is_admin(p_organization_id))
  from site.numbers number where organization_id = p_organization_id);

-- Nothing for clients and strangers.
create function iam.org_business_numbers(p_org uuid) returns jsonb language sql stable security definer
  return case when site.role_in(p_org) is not null then site.board_json(p_org) end;

-- The forms through which the viewer sent something. Who runs the company sees what everybody sent.
create function site.mine_json(p_organization_id uuid) returns jsonb language sql stable
return jsonb_build_object(
  'lists', (
    select coalesce(jsonb_agg(jsonb_build_object('form_id', form_id, 'title', title, 'scope', scope, 'count', count,
      'capped', count > 5, 'path', path, 'rows', to_jsonb(entries[:5])) order by title), '[]')
    from (
      select form.id as form_id, form.title, site.join_path(section.path, form.slug) as path,
        case when site.is_admin(p_organization_id) then 'company' else 'yours' end as scope, count(*) as count,
        array_agg(jsonb_build_object('id', entry.id, 'title', entry.title, 'line', entry.line, 'status', entry.status,
          'at', entry.created_at, 'by', case when entry.user_id = auth.uid() then 'you' end,
          'path', site.join_path(section.path, form.slug)) order by entry.created_at desc) as entries
      from site.entries_in(p_organization_id) entry join site.placements form on form.id = entry.placement_id
        join site.sections section on section.id = form.section_id
      group by form.id, section.path) forms),
  'signatures', (
    select coalesce(jsonb_agg(jsonb_build_object('title', title, 'status', status) order by created_at desc), '[]')
    from site.signatures where organization_id = p_organization_id and user_id = auth.uid()),
  'files', (
    select coalesce(jsonb_agg(jsonb_build_object('file_id', id, 'name', name, 'mime', mime)
      order by created_at desc), '[]')
    from store.client_files(p_organization_id)));

create function site.summary_json(p_section site.sections) returns jsonb language sql stable
return (
  select jsonb_build_object('path', p_section.path, 'label', p_section.label, 'purpose', p_section.purpose,
    'count', count(*), 'yours', count(*) filter (where yours),
    'preview', coalesce((array_agg(title order by place, title))[:3], '{}'))
  from site.contents_of(p_section));

-- The home layer's sections have layers of their own, by whom they are for.
create function site.group_of(p_layer text) returns text language sql immutable
  return case when p_layer in ('marketing', 'public', 'identified', 'auth') then 'home' else p_layer end;

-- A page's id is that of its file, of the item that it belongs to, or of the section.
create function site.section_of_page(p_page_id uuid) returns site.sections language sql stable
return (
  select section from site.sections section
  where id = coalesce(
    (select id from site.sections where id = p_page_id),
    (select section_id from site.placements where p_page_id in (id, item_id) order by is_front desc, id limit 1),
    (select section_id from site.placements placement join site.frame_pages inside on inside.placement_id = placement.id
      where p_page_id in (inside.id, inside.page_id) order by inside.id limit 1)));

-- `p_needs` names what the page shows besides the company itself: its sections, its numbers, the viewer.
create function iam.org_identity_of_page(
  p_space_id uuid, p_as_signed_out boolean, p_page_id uuid, p_needs text[]
) returns jsonb language plpgsql stable security definer as $$
declare
  place site.sections := site.section_of_page(p_page_id);
  company iam.organizations;
  space site.spaces;
  signed_in boolean := auth.uid() is not null and not p_as_signed_out;
begin
  select * into company from iam.organizations where id = place.organization_id and archived_at is null;
  select * into space from site.spaces where organization_id = company.id;
  if space.organization_id is null or not site.is_open(place) then
    return null;
  end if;
  return jsonb_build_object('organization_id', company.id,
    'name', coalesce(space.style ->> 'display_name', company.name),
    'abbreviation', company.abbreviation, 'description', space.style -> 'description', 'accent', company.color,
    'welcome', space.style -> 'welcome', 'logo_url', web.with_pictures(space.style) -> 'logo_url',
    'facts', jsonb_build_object('website', space.website, 'address', space.map_address, 'contact', space.contact,
      'links', space.links),
    'doors', jsonb_build_object('signed_in', signed_in,
      'portal', exists (select from site.sections where organization_id = company.id and path = '/portal'),
      'go_to', (
        select coalesce(jsonb_agg(jsonb_build_object('path', path, 'label', label) order by sort_order), '[]')
        from site.sections section
        where organization_id = company.id and path in ('/portal', '/workspace', '/studio') and site.is_open(section))),
    'items', (
      select coalesce(jsonb_agg(site.placement_json(place, item) || jsonb_build_object('kind', item_kind,
        'summary', summary, 'icon', icon, 'section_path', place.path, 'created_at', created_at,
        'updated_at', updated_at, 'order', item.sort_order) order by item.sort_order), '[]')
      from site.placements item where section_id = place.id and not is_front),
    'viewer', case when signed_in and 'viewer' = any (p_needs) then (
      select jsonb_build_object('first_name', split_part(name, ' ', 1), 'admin', site.is_admin(company.id))
      from auth.users where id = auth.uid()) end,
    'sections', case when 'sections' = any (p_needs) then (
      select coalesce(jsonb_agg(site.summary_json(section) order by sort_order, path), '[]') from site.sections section
      where organization_id = company.id and site.group_of(layer) = site.group_of(place.layer)
        and listed and id <> place.id and path not in ('/', '/portal', '/workspace', '/studio', '/account')
        and site.is_open(section)
        and not site.is_empty_starter(section)) end,
    'mine', case when signed_in and 'sections' = any (p_needs) then site.mine_json(company.id) end,
    'kpis', case when signed_in and 'kpis' = any (p_needs) and site.role_in(company.id) is not null
      then site.board_json(company.id) end);
end $$;
grant execute on function iam.org_identity_of_page to anon;
