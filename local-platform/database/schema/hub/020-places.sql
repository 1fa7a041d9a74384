-- Where a path of a site leads: to a section, an item in it, and a page inside that item.
create type site.place as (section site.sections, placement site.placements, rest text);

-- The deepest section that the path lies in, with the item that the next segment names. Null where there is nothing.
create function site.place_at(p_organization_id uuid, p_path text) returns site.place language plpgsql stable as $$
declare
  asked text := '/' || trim(both '/' from split_part(split_part(coalesce(p_path, ''), '#', 1), '?', 1));
  found_section site.sections;
  found_placement site.placements;
  below text;
begin
  select * into found_section from site.sections
  where organization_id = p_organization_id and (path = asked or path = '/' or starts_with(asked, path || '/'))
  order by length(path) desc limit 1;
  below := ltrim(substr(asked, length(found_section.path) + 1), '/');
  if below <> '' then
    select * into found_placement from site.placements
    where section_id = found_section.id and slug = split_part(below, '/', 1);
    if not found then
      return null;
    end if;
    below := substr(below, length(found_placement.slug) + 2);
  end if;
  return row(found_section, found_placement, below)::site.place;
end $$;

create function site.closed_status() returns text language sql stable
  return case when auth.uid() is null then 'sign_in' else 'forbidden' end;

-- What came in through the company's forms, as far as it concerns the viewer: all of it for who runs the company.
create function site.entries_in(p_organization_id uuid) returns setof site.form_entries language sql stable
begin atomic
  select entry.* from site.form_entries entry join site.placements form on form.id = entry.placement_id
    join site.sections section on section.id = form.section_id
  where section.organization_id = p_organization_id and site.is_open(section)
    and (entry.user_id = auth.uid() or site.is_admin(p_organization_id));
end;

-- Each thing that the viewer finds in a section. Some sections fill themselves.
create function site.contents_of(p_section site.sections)
returns table (title text, yours boolean, place bigint) language sql stable security definer
begin atomic
  with hers as (
    select r.id, r.data, r.data ->> store.title_key(home) as title, seen.place, home.id as table_id
    from (select distinct table_id from store.client_tables()
        where organization_id = p_section.organization_id and only_id is null and p_section.layer = 'portal') shown
      join store.records home on home.id = shown.table_id,
      store.client_rows(p_section.organization_id, shown.table_id) seen join store.records r on r.id = seen.id
  )
  select title, false, sort_order from site.placements where section_id = p_section.id and not is_front
  union all
  select title, user_id = auth.uid(), -extract(epoch from created_at)::bigint
  from site.entries_in(p_section.organization_id) where p_section.path = '/workspace/inbox'
  union all
  select name, true, -extract(epoch from created_at)::bigint from store.client_files(p_section.organization_id)
  where p_section.path = '/portal/documents'
  union all
  select left(comment.body, 80), comment.created_by = auth.uid(), -extract(epoch from comment.created_at)::bigint
  from hers join store.comments comment on comment.record_id = hers.id where p_section.path = '/portal/messages'
  union all
  select hers.title, true, hers.place from hers join store.payment_asks ask on ask.table_id = hers.table_id
  where p_section.path = '/portal/billing' and store.is_owed(ask, hers.id, hers.data);
end;

create function site.frame_page_json(p_root text, p_page site.frame_pages) returns jsonb language sql stable
  return jsonb_build_object('id', p_page.id, 'title', p_page.title, 'path', site.join_path(p_root, p_page.path));

-- Sections that every company begins with are offered once there is something in them.
create function site.is_empty_starter(p_section site.sections) returns boolean language sql stable
return (p_section.path in ('/resources', '/forms', '/tools') or starts_with(p_section.path, '/workspace/'))
  and not exists (select from site.contents_of(p_section))
  and not exists (select from site.placements where section_id = p_section.id);

-- What a section shows at its own path: the page in front of it, a list of its items, or nothing yet.
create function site.first_page_json(p_section site.sections) returns jsonb language sql stable
return coalesce(
  (select jsonb_build_object('kind', 'front', 'placement_id', front.id, 'template', case
      when page.template_key is not null
        then jsonb_build_object('purpose', p_section.purpose, 'customized', page.customized) end)
    from site.placements front left join site.pages page on page.id = front.item_id
    where front.section_id = p_section.id and front.is_front),
  (select jsonb_build_object('kind', 'list', 'template', jsonb_build_object('purpose', p_section.purpose))
    where not site.is_empty_starter(p_section)),
  jsonb_build_object('kind', 'empty'));

create function iam.org_section_resolve(p_org uuid, p_path text) returns jsonb language plpgsql stable security definer
as $$
declare
  place site.place := site.place_at(p_org, p_path);
  section site.sections := place.section;
  placement site.placements := place.placement;
begin
  if p_path like '/auth/%' then
    return jsonb_build_object('status', 'auth', 'action', split_part(p_path, '/', 3));
  elsif section.id is null then
    return '{"status": "not_found"}';
  elsif not site.is_open(section) then
    return jsonb_build_object('status', site.closed_status(), 'layer', jsonb_build_object('key', section.layer));
  end if;
  return jsonb_build_object('status', 'ok', 'section', site.section_json(section), 'rest', place.rest,
    'placement', case when placement.id is not null then site.placement_json(section, placement) end,
    'layer', jsonb_build_object('key', section.layer), 'first_page', site.first_page_json(section));
end $$;

-- A page inside an item, from the item's own page down to it.
create function hub.frame_resolve_unlocked(p_org uuid, p_placement_id uuid, p_rest text, p_unlock text)
returns jsonb language plpgsql stable security definer as $$
declare
  placement site.placements;
  section site.sections;
  root text;
  found_page site.frame_pages;
begin
  select * into placement from site.placements where id = p_placement_id;
  select * into section from site.sections where id = placement.section_id and organization_id = p_org;
  if section.id is null then
    return '{"status": "not_found"}';
  elsif not site.is_open(section) then
    return jsonb_build_object('status', site.closed_status());
  elsif placement.unlock <> coalesce(p_unlock, '') then
    return '{"status": "forbidden"}';
  end if;
  select * into found_page from site.frame_pages
  where placement_id = p_placement_id and path = trim(both '/' from p_rest);
  if not found then
    return '{"status": "not_found"}';
  end if;
  root := site.join_path(section.path, placement.slug);
  return (
    with recursive above as (
      select parent.*, 1 as steps from site.frame_pages parent where parent.id = found_page.parent_id
      union all
      select parent.*, steps + 1 from above join site.frame_pages parent on parent.id = above.parent_id where steps < 20
    )
    select jsonb_build_object('status', 'ok', 'page', site.frame_page_json(root, found_page),
      'crumbs', (select coalesce(jsonb_agg(jsonb_build_object('id', id, 'title', title,
        'path', site.join_path(root, path)) order by steps desc), '[]') from above),
      'children', (select coalesce(jsonb_agg(site.frame_page_json(root, child) order by sort_order, title), '[]')
        from site.frame_pages child where parent_id = found_page.id)));
end $$;

create function hub.frame_resolve(p_org uuid, p_placement_id uuid, p_rest text)
returns jsonb language sql stable security definer
  return hub.frame_resolve_unlocked(p_org, p_placement_id, p_rest, null);

-- The menu of a section: its items, with the pages inside them below.
create function hub.frame_menu(p_org uuid, p_section_id uuid) returns jsonb language plpgsql stable security definer
as $$
declare
  most constant integer := 60;
  section site.sections;
  items jsonb;
begin
  select * into section from site.sections where id = p_section_id and organization_id = p_org;
  if not found then
    return '{"status": "not_found"}';
  elsif not site.is_open(section) then
    return jsonb_build_object('status', site.closed_status());
  end if;
  with recursive item as (
    select p.id, p.id as placement_id, p.item_kind as kind, p.title, site.join_path(section.path, p.slug) as path,
      null::uuid as parent_id, 0 as depth, array[lpad(p.sort_order::text, 6, '0'), p.title] as place
    from site.placements p where p.section_id = p_section_id and not p.is_front
    union all
    select f.id, item.placement_id, 'space', f.title,
      site.join_path(site.join_path(section.path, placed.slug), f.path), item.id, item.depth + 1,
      item.place || array[lpad(f.sort_order::text, 6, '0'), f.title]
    from item join site.placements placed on placed.id = item.placement_id and placed.unlock is null
      join site.frame_pages f on f.placement_id = item.placement_id
        and coalesce(f.parent_id, item.placement_id) = item.id
    where item.depth < 20
  )
  select coalesce(jsonb_agg(to_jsonb(item) - 'place' order by place), '[]') into items from item;
  return jsonb_build_object('status', 'ok', 'section', jsonb_build_object('menu_style', section.menu_style),
    'items', (select coalesce(jsonb_agg(one order by n), '[]')
      from jsonb_array_elements(items) with ordinality listed (one, n) where n <= most),
    'more', jsonb_array_length(items) > most);
end $$;

grant execute on function iam.org_sections_list, iam.org_section_resolve, hub.frame_menu, hub.frame_resolve,
  hub.frame_resolve_unlocked to anon;
