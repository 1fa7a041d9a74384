-- Northwind Traders: its site, and the tables that it counts there.

do $$
declare
  name_and_status jsonb := '[
    {"key": "name", "label": "Name", "type": "text", "required": true},
    {"key": "status", "label": "Status", "type": "text"},
    {"key": "day", "label": "Day", "type": "range", "config": {"kind": "date"}}]';
begin
  -- More in the last weeks than in those before.
  perform pg_temp.add_table('enquiries', name_and_status, array(
    select jsonb_build_object(
      'name', pg_temp.in_turn(n + 1, 'Olive oil for', 'Cheese for', 'A hamper for', 'Coffee for') || ' '
        || pg_temp.in_turn(n + 1, 'Café Émile', 'Fjord Foods', 'Hillside Hotel', 'Zest Catering', 'Isola Verde'),
      'status', pg_temp.in_turn(n + 1, 'Answered', 'New', 'Answered', 'Offer sent', 'Answered'),
      'day', pg_temp.day(-(n * n / 22)::integer), '_hours', n * n * 24 / 22)
    from generate_series(0, pg_temp.demo('tables', 'enquiries', 'records')::integer - 1) n));
  perform pg_temp.add_table('deliveries', name_and_status, array(
    select jsonb_build_object('name', 'Round ' || 400 - n,
      'status', pg_temp.in_turn(n + 1, 'On the road', 'Arrived', 'Arrived'),
      'day', pg_temp.day(-n::integer), '_hours', n * 24)
    from generate_series(0, pg_temp.demo('tables', 'deliveries', 'records')::integer - 1) n));
  perform pg_temp.add_table('returns', name_and_status, array(
    select jsonb_build_object('name', pg_temp.in_turn(n + 1, 'Cracked jar', 'Wrong crate', 'Late delivery'),
      'status', 'Settled', 'day', pg_temp.day(-(5 + n * 6)::integer), '_hours', (5 + n * 6) * 24)
    from generate_series(0, pg_temp.demo('tables', 'returns', 'records')::integer - 1) n));
  perform pg_temp.add_table('tastings', '[
    {"key": "name", "label": "Name", "type": "text", "required": true},
    {"key": "guests", "label": "Guests", "type": "range", "config": {"kind": "number"}},
    {"key": "day", "label": "Day", "type": "range", "config": {"kind": "date"}}]', array(
    select jsonb_build_object('name', pg_temp.in_turn(n + 1, 'Cheese evening', 'Olive oil tasting', 'Coffee morning'),
      'guests', 8 + n * 37 % 24, 'day', pg_temp.day(-(n * 4)::integer), '_hours', n * 96)
    from generate_series(0, pg_temp.demo('tables', 'tastings', 'records')::integer - 1) n));
end $$;

create function pg_temp.northwind() returns uuid language sql stable
  as $$ select pg_temp.id_of('organizations', 'northwind') $$;

insert into site.numbers (organization_id, sort_order, table_id, title, path, status_field, label, hint, meaning, unit,
  sum_field)
select pg_temp.northwind(), n, pg_temp.id_of('tables', key), title, path, status, label, hint, meaning, unit, sum_field
from (values
  (1, 'enquiries', 'Enquiries', null, 'status', null, null, 'new', null, null),
  (2, 'deliveries', 'Deliveries', '/workspace/tasks', null, null, null, 'scheduled', null, null),
  (3, 'returns', 'Returns', null, null, null, null, 'open', null, null),
  (4, 'tastings', 'Tastings', null, null, 'Guests at tastings', 'In the last two months', 'clients', null, 'guests')
) numbers (n, key, title, path, status, label, hint, meaning, unit, sum_field);

insert into site.spaces (organization_id, time_zone, style, contact, links, website, map_address, booking, services,
  consult_service_id)
values (pg_temp.northwind(), 'Europe/Stockholm', '{
    "welcome": "Good food from small makers, brought to your kitchen.",
    "description": "Northwind Traders brings oil, cheese and coffee from small makers to kitchens all over Europe.",
    "accent": "#2563eb", "logo_path": "/icons/wind.png",
    "footer_links": [
      {"label": "Write to us", "url": "mailto:hello@northwind.example"},
      {"label": "Our makers", "url": "https://makers.northwind.example"}]}',
  '{"email": "hello@northwind.example", "phone": "+46 40 655 01 32", "address": "Skeppsbron 4, Malmö",
    "hours": "Monday to Friday, 8:00 to 17:00"}',
  '[{"label": "Instagram", "href": "https://www.instagram.com/northwind-example"},
    {"label": "LinkedIn", "href": "https://www.linkedin.com/company/northwind-example"}]',
  'https://www.northwind.example', 'https://maps.example/malmo/skeppsbron-4',
  '{"key": "northwind", "title": "Taste with us"}',
  '[{"id": "tasting", "name": "Tasting for two", "description": "Six olive oils with bread and salt.", "minutes": 45},
    {"id": "visit", "name": "Warehouse visit", "description": "See where your crates are packed.", "minutes": 60},
    {"id": "menu", "name": "Menu advice", "description": "We look at your menu and suggest makers.", "minutes": 30}]',
  'menu');

create function pg_temp.add_section(p_organization text, p_path text, p_label text, p_layer text, p_audience text,
  p_sort integer, p_purpose text default null) returns void language sql as $$
  insert into site.sections (id, organization_id, path, label, layer, audience, sort_order, purpose)
  values (pg_temp.row_id(p_organization || ' section', p_sort), pg_temp.id_of('organizations', p_organization), p_path,
    p_label, p_layer, p_audience, p_sort, p_purpose)
$$;

select pg_temp.add_section('northwind', path, label, layer, audience, sort, purpose) from (values
  (0, '/', 'Home', 'marketing', 'public', null),
  (1, '/about', 'About us', 'marketing', 'public', 'Who we are, and who makes what we sell'),
  (2, '/resources', 'Guides', 'public', 'public', 'Recipes, storage tips and our catalogue'),
  (3, '/forms', 'Forms', 'public', 'public', 'Ask for an offer or send something back'),
  (4, '/tools', 'Tools', 'public', 'public', null),
  (5, '/autumn', 'Autumn fair', 'marketing', 'public', 'Three days of tasting in Malmö'),
  (10, '/portal', 'Clients', 'portal', 'clients', 'All that we do for you, in one place'),
  (11, '/portal/messages', 'Messages', 'portal', 'clients', 'conversations between each client and the company'),
  (12, '/portal/documents', 'Documents', 'portal', 'clients', 'the files shared with each client'),
  (13, '/portal/support', 'Help', 'portal', 'clients', 'how a client gets help'),
  (20, '/workspace', 'Workspace', 'workspace', 'members', 'Where we work together'),
  (21, '/workspace/inbox', 'Inbox', 'workspace', 'members', 'What waits for an answer'),
  (22, '/workspace/tasks', 'Tasks', 'workspace', 'members', 'What is to be done'),
  (23, '/workspace/time', 'Shifts', 'workspace', 'members', 'Who works when'),
  (25, '/workspace/docs', 'Docs', 'workspace', 'members', 'How we do things'),
  (26, '/workspace/payroll', 'Payroll', 'workspace', 'people', 'Salaries and claims'),
  (30, '/studio', 'Studio', 'studio', 'admins', 'Change this site'),
  (40, '/account', 'Account', 'account', 'identified', 'Your name, picture and password')
) sections (sort, path, label, layer, audience, purpose);

-- Ben may not look into this one.
update site.sections set people = array[pg_temp.id_of('people', 'ada')]
where organization_id = pg_temp.northwind() and path = '/workspace/payroll';

create function pg_temp.add_placement(p_organization text, p_section text, p_sort integer, p_kind text, p_slug text,
  p_title text, p_summary text default null, p_page text default null) returns void language sql as $$
  insert into site.placements (id, section_id, slug, title, summary, item_kind, item_id, sort_order, is_front,
    created_at, updated_at)
  select pg_temp.row_id(p_organization || p_section || ' placement', p_sort), id, p_slug, p_title, p_summary, p_kind,
    case when p_page is not null then pg_temp.row_id('page ' || p_page, 0) end, p_sort, p_slug = 'front',
    pg_temp.hours_ago(24 * (10 + p_sort)), pg_temp.hours_ago(24 * p_sort)
  from site.sections where organization_id = pg_temp.id_of('organizations', p_organization) and path = p_section;
  insert into private.demo_dated values (pg_temp.row_id(p_organization || p_section || ' placement', p_sort))
$$;

select pg_temp.add_placement('northwind', section, sort::integer, kind, slug, title, summary, page) from (values
  ('/about', 1, 'space', 'front', 'About us', null, 'about'),
  ('/autumn', 1, 'space', 'front', 'Autumn fair', null, 'autumn'),
  ('/autumn', 2, 'space', 'makers', 'Makers at the fair', 'Who comes from where.', 'makers'),
  ('/resources', 1, 'space', 'olive-oil', 'Keeping olive oil', 'Cool, dark and closed.', 'olive-oil'),
  ('/resources', 2, 'file', 'catalogue', 'Autumn catalogue', 'Forty new articles from eleven makers.', null),
  ('/resources', 3, 'link', 'recipes', 'Recipes of the month', null, null),
  ('/forms', 3, 'space', 'front', 'Forms', null, 'old-forms'),
  ('/forms', 1, 'form', 'offer', 'Ask for an offer', 'Tell us what you cook, and we answer within a day.', null),
  ('/forms', 2, 'form', 'return', 'Send something back', null, null),
  ('/workspace/tasks', 1, 'capture_sheet', 'daily-close', 'Daily close', 'Count the till, lock the cold room.', null),
  ('/workspace/tasks', 2, 'form', 'stock', 'Stock count', null, null),
  ('/workspace/docs', 1, 'space', 'handbook', 'Handbook', 'Holidays and travel.', 'handbook'),
  ('/workspace/payroll', 1, 'dashboard', 'salaries', 'Salaries', null, null)
) placements (section, sort, kind, slug, title, summary, page);

-- The company has never changed this page, so the platform's newest one is shown in its place.
update site.pages set template_key = 'site:/forms', customized = false where id = pg_temp.row_id('page old-forms', 0);

insert into site.form_entries (id, placement_id, user_id, title, line, status, created_at)
select pg_temp.row_id('entry', n), pg_temp.row_id('northwind/forms placement', 1), pg_temp.id_of('people', person),
  title, line, status, pg_temp.hours_ago(hours)
from (values
  (1, 'ada', 'Olive oil for the canteen', 'Twelve litres, each month', 'Answered', 30),
  (2, 'ben', 'Cheese for the spring party', 'Forty guests', 'New', 5),
  (3, 'cleo', 'A hamper for my mother', 'Nothing with nuts', 'Offer sent', 70)
) entries (n, person, title, line, status, hours);
insert into private.demo_dated select id from site.form_entries;

insert into site.signatures (id, organization_id, user_id, title, status, created_at)
select pg_temp.row_id('signature', n), pg_temp.northwind(), pg_temp.id_of('people', 'ada'), title, status,
  pg_temp.hours_ago(n * 50)
from (values (1, 'Lease of the new hall', 'sent'), (2, 'Contract with Isola Verde', 'completed'))
  given (n, title, status);
insert into private.demo_dated select id from site.signatures;

-- The handbook has pages of its own.
insert into site.frame_pages (id, placement_id, path, title, page_id, sort_order)
select pg_temp.row_id('handbook', n), pg_temp.row_id('northwind/workspace/docs placement', 1), path, title,
  pg_temp.row_id('page ' || path, 0), n
from (values (1, 'travel', 'Travel')) pages (n, path, title);
