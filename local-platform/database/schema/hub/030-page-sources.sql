create function site.file_json(p_page site.pages) returns jsonb language sql immutable
return case when p_page.id is not null then jsonb_build_object('id', p_page.id, 'version', p_page.version,
  'stamp', p_page.updated_at, 'compiled', p_page.compiled, 'css', p_page.css,
  'template_key', p_page.template_key, 'customized', p_page.customized) end;

create function site.standard_key(p_path text) returns text language sql immutable return 'site:' || p_path;

-- The page of an item, of a page inside it, or of the section's front. Null where the platform's standard page stands.
create function site.page_of(p_place site.place, p_unlock text) returns site.pages language sql stable
begin atomic
  select page.* from site.pages page
  where page.id = case
    when (p_place.placement).id is null then (select item_id from site.placements
      where section_id = (p_place.section).id and is_front)
    when p_place.rest = '' then (p_place.placement).item_id
    else (select page_id from site.frame_pages
      where placement_id = (p_place.placement).id and path = p_place.rest) end
    and ((p_place.placement).unlock is null or (p_place.placement).unlock = p_unlock);
end;

create function site.place_of_item(p_organization_id uuid, p_section_id uuid, p_item_kind text, p_item_id uuid)
returns site.place language sql stable
return (
  select row(section, placement, '')::site.place from site.placements placement
    join site.sections section on section.id = placement.section_id
  where section.organization_id = p_organization_id and section.id = coalesce(p_section_id, section.id)
    and placement.item_kind = p_item_kind and placement.item_id = p_item_id
  order by placement.is_front desc, placement.id limit 1);

-- The files from which a page is drawn: that of the item, else what the path leads to. Where the viewer may not look,
-- there is no page, but the header and footer are everybody's.
create function hub.page_source_render_for_viewer(
  p_slug text, p_path text, p_section_id uuid default null, p_item_kind text default null, p_item_id uuid default null,
  p_unlock text default null
) returns jsonb language plpgsql stable security definer as $$
declare
  company iam.organizations;
  space site.spaces;
  place site.place;
  section site.sections;
  page site.pages;
  standard_key text;
begin
  select * into company from iam.organizations where slug = p_slug and archived_at is null;
  select * into space from site.spaces where organization_id = company.id;
  if space.organization_id is null then
    return '{}';
  end if;
  place := coalesce(site.place_of_item(company.id, p_section_id, p_item_kind, p_item_id),
    site.place_at(company.id, p_path));
  section := place.section;
  if section.id is not null and site.is_open(section) then
    page := site.page_of(place, p_unlock);
    standard_key := coalesce(page.template_key, case when page.id is null then site.standard_key(section.path) end);
  end if;
  return jsonb_build_object('organization_id', company.id, 'made_with_shown', space.made_with_shown,
    'assets', jsonb_build_object('name', coalesce(space.style ->> 'display_name', company.name),
      'logo_url', web.with_pictures(space.style) -> 'logo_url'),
    -- A standard page is known by its place.
    'page_id', coalesce(page.id, (place.placement).id, section.id),
    'page_template_key', standard_key, 'page_customized', coalesce(page.customized, false),
    'files', jsonb_build_object('page', site.file_json(page)) || (
      select jsonb_build_object('header', null, 'footer', null, 'screens', '{}'::jsonb)
        || coalesce(jsonb_object_agg(f.key, site.file_json(file)) filter (where f.key not like 'system:%'), '{}')
        || jsonb_build_object('screens',
          coalesce(jsonb_object_agg(f.key, site.file_json(file)) filter (where f.key like 'system:%'), '{}'))
      from site.frame_files f join site.pages file on file.id = f.page_id where f.organization_id = company.id));
end $$;

-- The style of the site, with what the section of that path has of its own.
create function iam.org_space_look(p_slug text, p_section_path text default '/')
returns jsonb language sql stable security definer
return (
  select web.with_pictures(jsonb_build_object('display_name', o.name, 'abbreviation', o.abbreviation, 'accent', o.color)
    || space.style
    || coalesce((select style from site.sections where organization_id = o.id and path = p_section_path), '{}'))
  from iam.organizations o join site.spaces space on space.organization_id = o.id
  where o.slug = p_slug and o.archived_at is null);

create function site.labelled(p_address text) returns jsonb language sql immutable
return case when p_address is not null then jsonb_build_object('href', p_address,
  'label', regexp_replace(p_address, '^https?://(www\.)?|/$', '', 'g')) end;

create function iam.company_public_facts(p_org uuid) returns jsonb language sql stable security definer
return (
  select jsonb_build_object('footer', jsonb_build_object('contact', contact, 'links', links,
      'website', site.labelled(website), 'address', site.labelled(map_address)),
    'booking', booking, 'services', services, 'consult_service_id', consult_service_id,
    'zone', time_zone)
  from site.spaces space join iam.organizations o on o.id = space.organization_id
  where o.id = p_org and o.archived_at is null);

grant execute on function hub.page_source_render_for_viewer, iam.org_space_look, iam.company_public_facts to anon;
