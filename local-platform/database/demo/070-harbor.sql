-- Harbor & Pine, a boatyard, and the portals of its clients. Ada works there and keeps a boat there; Cleo is a client
-- alone. What belongs to Tomas neither of them may see.

create function pg_temp.harbor() returns uuid language sql stable
  as $$ select pg_temp.id_of('organizations', 'harbor') $$;

-- 1 is Ada, 2 is Cleo, 3 is Tomas.
create function pg_temp.client(p_number integer) returns uuid language sql immutable
  as $$ select pg_temp.row_id('clients', p_number) $$;

-- On a day from now, at a time in Seattle.
create function pg_temp.slot(p_days integer, p_time time) returns timestamptz language sql stable
  as $$ select (pg_temp.day(p_days) + p_time) at time zone 'America/Los_Angeles' $$;

do $$
declare
  client_field jsonb := jsonb_build_object('key', 'client', 'label', 'Client', 'type', 'relation',
    'relation_target', pg_temp.id_of('tables', 'clients'));
begin
  perform pg_temp.add_table('clients', '[
    {"key": "name", "label": "Name", "type": "text", "required": true},
    {"key": "email", "label": "Email", "type": "text", "format": "email"},
    {"key": "phone", "label": "Phone", "type": "text", "format": "phone"},
    {"key": "berth", "label": "Berth", "type": "text"},
    {"key": "since", "label": "Client since", "type": "range", "config": {"kind": "date"}},
    {"key": "credit", "label": "Credit limit", "type": "range", "format": "currency", "unit": "USD",
      "config": {"kind": "number"}, "sensitivity": "confidential"}]', array[
    '{"name": "Ada Lindqvist", "email": "ada@northwind.example", "phone": "+1 206 555 0143", "berth": "B 12",
      "since": "2021-04-02", "credit": 4000}',
    '{"name": "Cleo Marchetti", "email": "cleo@mail.example", "phone": "+1 206 555 0178", "berth": "C 3",
      "since": "2023-06-19", "credit": 1500}',
    '{"name": "Tomas Reyes", "email": "tomas@mail.example", "phone": "+1 206 555 0111", "berth": "A 1",
      "since": "2019-09-30", "credit": 9000}']::jsonb[]);

  -- What is owed in every way: due, being paid, paid, settled by hand, free of charge, and without an amount.
  perform pg_temp.add_table('invoices', jsonb_build_array(
    '{"key": "name", "label": "Invoice", "type": "text", "required": true}'::jsonb, client_field,
    '{"key": "total", "label": "Total", "type": "range", "format": "currency", "unit": "USD",
      "config": {"kind": "number"}}'::jsonb,
    '{"key": "due", "label": "Due date", "type": "range", "config": {"kind": "date"}}'::jsonb,
    '{"key": "status", "label": "Status", "type": "text"}'::jsonb,
    '{"key": "paper", "label": "Paper", "type": "text"}'::jsonb), array(
    select jsonb_strip_nulls(jsonb_build_object('name', name, 'client', pg_temp.client(client), 'total', total,
      'due', pg_temp.day(due), 'status', status, '_hours', 24 * (20 - due)))
    from (values
      ('Winter storage', 1, 640.00, 6, 'Open'), ('New bilge pump', 1, 19.99, -3, 'Open'),
      ('Hull cleaning', 1, 220.00, 2, 'Open'), ('Spring launch', 1, null, 14, 'Open'),
      ('Mooring lines', 1, 85.50, -20, 'Paid'), ('Summer berth', 2, 1280.00, 9, 'Open'),
      ('Engine service', 2, 415.25, -1, 'Open'), ('Lost key', 2, 12.00, -8, 'Waived'),
      ('Repainting', 2, null, 12, 'Open'), ('Dinghy repair', 2, 96.00, -15, 'Open'),
      ('Crane hire', 3, 780.00, 4, 'Open'), ('Diesel', 3, 264.40, -2, 'Open')
    ) invoices (name, client, total, due, status)));

  perform pg_temp.add_table('sailOrders', jsonb_build_array(
    '{"key": "name", "label": "Sail", "type": "text", "required": true}'::jsonb, client_field,
    '{"key": "price", "label": "Price", "type": "range", "format": "currency", "unit": "JPY",
      "config": {"kind": "number"}}'::jsonb,
    '{"key": "ordered", "label": "Order date", "type": "range", "config": {"kind": "date"}}'::jsonb), array(
    select jsonb_build_object('name', name, 'client', pg_temp.client(client), 'price', price,
      'ordered', pg_temp.day(-ago), '_hours', 24 * ago)
    from (values ('Mainsail', 1, 185000, 12), ('Storm jib', 2, 64000, 5), ('Spinnaker', 2, 142000, 30),
      ('Genoa', 3, 158000, 8)) sails (name, client, price, ago)));

  perform pg_temp.add_table('repairs', jsonb_build_array(
    '{"key": "name", "label": "Repair", "type": "text", "required": true}'::jsonb, client_field,
    '{"key": "stage", "label": "Stage", "type": "text"}'::jsonb,
    '{"key": "hours", "label": "Hours", "type": "range", "config": {"kind": "number"}}'::jsonb,
    '{"key": "ready", "label": "Promised date", "type": "range", "config": {"kind": "date"}}'::jsonb,
    '{"key": "photos", "label": "Photos", "type": "text"}'::jsonb,
    '{"key": "notes", "label": "Notes of the yard", "type": "text", "format": "long"}'::jsonb), array(
    select jsonb_build_object('name', name, 'client', pg_temp.client(client), 'stage', stage, 'hours', hours,
      'ready', pg_temp.day(ready), 'notes', 'Only the yard reads this.', '_hours', 24 * (14 - ready / 2))
    from (values ('Cracked rudder', 1, 'in_work', 6.5, 3), ('Loose stanchion', 1, 'ready', 1.5, -1),
      ('Leaking hatch', 1, 'todo', 2, 9), ('Worn rigging', 2, 'in_work', 9, 5),
      ('Blistered hull', 2, 'waiting', 14, 20), ('Broken winch', 2, 'ready', 3, -2),
      ('Dented keel', 3, 'in_work', 11, 7), ('Fogged windows', 3, 'todo', 4, 12),
      ('Torn cover', 3, 'ready', 1, -4)) repairs (name, client, stage, hours, ready)));

  perform pg_temp.add_table('bookings', jsonb_build_array(
    '{"key": "service", "label": "Service", "type": "text", "required": true}'::jsonb, client_field,
    '{"key": "starts_at", "label": "Starts at", "type": "range", "config": {"kind": "datetime"}}'::jsonb,
    '{"key": "status", "label": "Status", "type": "text"}'::jsonb), array(
    select jsonb_build_object('service', service, 'client', pg_temp.client(client), 'starts_at', pg_temp.slot(day, at),
      'status', status, '_hours', 24 * greatest(10 - day, 0) + 1)
    from (values ('Launch', 1, 2, time '09:00', 'Booked'), ('Crane', 1, 11, time '14:30', 'Requested'),
      ('Survey', 1, -6, time '10:00', 'Completed'), ('Launch', 2, 1, time '11:00', 'Booked'),
      ('Pump-out', 2, 5, time '08:15', 'Awaiting payment'), ('Survey', 2, 16, time '15:00', 'Canceled'),
      ('Crane', 2, -3, time '13:00', 'No show'), ('Launch', 3, 3, time '09:45', 'Booked'),
      ('Crane', 3, 8, time '16:00', 'Held')) bookings (service, client, day, at, status)));

  perform pg_temp.add_table('crew', '[
    {"key": "name", "label": "Name", "type": "text", "required": true},
    {"key": "email", "label": "Email", "type": "text", "format": "email"},
    {"key": "phones", "label": "Phone", "type": "text", "format": "phone", "multi": true},
    {"key": "shift", "label": "Shift", "type": "text"}]', array[
    '{"name": "Juno Park", "email": "juno@harbor.example", "phones": ["+1 206 555 0120"], "shift": "Early"}',
    '{"name": "Sal Whitaker", "email": "sal@harbor.example", "phones": ["+1 206 555 0121"], "shift": "Late"}',
    '{"name": "Noor Haddad", "email": "noor@harbor.example", "shift": "Early"}',
    '{"name": "The dock office", "email": "office@harbor.example", "phones": ["+1 206 555 0100"]}']::jsonb[]);
end $$;

-- A contact needs an email address here.
update store.records set data = data || '{"kind_binding": {"kind": "contact", "required": ["name", "email"],
  "fields": {"name": "name", "email": "email", "phones": "phones"}}}'
where id = pg_temp.id_of('tables', 'crew');

insert into store.payment_asks (table_id, amount_mode, amount_field, currency, description, word_field, settled_words,
  free_words)
values (pg_temp.id_of('tables', 'invoices'), 'field', 'total', 'USD', 'Invoice', 'status', '{Paid}', '{Waived}'),
  (pg_temp.id_of('tables', 'sailOrders'), 'field', 'price', 'JPY', 'Sail', null, '{}', '{}');

insert into store.payments (id, record_id, status, created_at)
select pg_temp.row_id('payment', n), pg_temp.row_id(key, record), status, pg_temp.hours_ago(hours)
from (values (1, 'invoices', 3, 'pending', 20), (2, 'invoices', 7, 'pending', 8), (3, 'invoices', 10, 'failed', 90),
  (4, 'invoices', 10, 'paid', 80), (5, 'sailOrders', 3, 'paid', 400)) payments (n, key, record, status, hours);
insert into private.demo_dated select id from store.payments;

insert into store.record_files (id, record_id, field_key, name, mime, created_at)
select pg_temp.row_id('file', n), pg_temp.row_id(key, record), field, name, mime, pg_temp.hours_ago(n * 20)
from (values
  (1, 'invoices', 1, 'paper', 'Winter storage.pdf', 'application/pdf'),
  (2, 'invoices', 6, 'paper', 'Summer berth.pdf', 'application/pdf'),
  (3, 'repairs', 1, 'photos', 'Rudder, port side.jpg', 'image/jpeg'),
  (4, 'repairs', 1, 'photos', 'Rudder, starboard side.jpg', 'image/jpeg'),
  (5, 'repairs', 4, 'photos', 'Rigging.jpg', 'image/jpeg'),
  (6, 'repairs', 7, 'photos', 'Keel of Tomas.jpg', 'image/jpeg'),
  (7, 'repairs', 4, 'notes', 'Estimate for the yard only.pdf', 'application/pdf'),
  (8, 'clients', 1, 'berth', 'Berth contract.pdf', 'application/pdf'),
  (9, 'clients', 2, 'berth', 'Berth contract.pdf', 'application/pdf')
) files (n, key, record, field, name, mime);
insert into private.demo_dated select id from store.record_files;

insert into store.comments (id, record_id, body, created_by, created_at)
select pg_temp.row_id('comment', n), pg_temp.row_id('repairs', record), body, pg_temp.id_of('people', person),
  pg_temp.hours_ago(hours)
from (values
  (1, 1, 'ada', 'The crack has grown since Sunday. Could you look at it before the weekend?', 50),
  (2, 1, 'ben', 'It is on the stand now. The new blade comes on Thursday.', 26),
  (3, 2, 'ben', 'Done. You can fetch her whenever you like.', 12),
  (4, 4, 'cleo', 'Please keep the old shackles for me.', 44),
  (5, 4, 'ben', 'They are in a box below deck.', 30),
  (6, 5, 'ben', 'We wait for a dry week before we sand the hull.', 3),
  (7, 7, 'ben', 'Tomas, the keel needs more than we thought.', 2)
) comments (n, record, person, body, hours);
insert into private.demo_dated select id from store.comments;

update iam.organizations set settings = settings || '{
  "payments": {"charges_enabled": true, "live": true},
  "business": {"name": "Harbor & Pine", "phone": "+1 206 555 0100", "email": "office@harbor.example"}}'
where id = pg_temp.harbor();

insert into store.portals (id, organization_id, slug, title, style, access, documents, pay, appointments, forms,
  client_row, items, created_at)
values
  (pg_temp.row_id('portal', 1), pg_temp.harbor(), 'harbor-clients', 'Your boat with us', '{
      "welcome": "Everything about your boat, and what we do for it.", "accent": "#0f766e",
      "logo_path": "/icons/anchor.png",
      "footer_links": [{"label": "Phone: the dock office", "url": "tel:+12065550100"},
        {"label": "Write to us", "url": "mailto:office@harbor.example?subject=My%20boat"}]}',
    '{"password": true}', true, true, true, jsonb_build_array(
      jsonb_build_object('form_id', pg_temp.row_id('portal form', 1), 'title', 'Ask for a repair', 'order', 1),
      jsonb_build_object('form_id', pg_temp.row_id('portal form', 2), 'title', 'form-2',
        'label', 'Tell us when you sail', 'order', 0)),
    '{"visible_fields": ["name", "email", "phone", "berth", "since", "credit"], "editable_fields": ["phone"]}',
    '[]', timestamptz '2025-02-01Z'),
  (pg_temp.row_id('portal', 2), pg_temp.harbor(), 'harbor-yard', 'At the yard', '{"accent": "#0f766e"}',
    '{"google": true}', false, false, false, '[]', null, jsonb_build_array(
      jsonb_build_object('kind', 'kpi', 'title', 'Repairs', 'table_id', pg_temp.id_of('tables', 'repairs')),
      jsonb_build_object('kind', 'kpi', 'title', 'Hours of work', 'table_id', pg_temp.id_of('tables', 'repairs'),
        'measure_op', 'sum', 'measure_key', 'hours'),
      jsonb_build_object('kind', 'kpi', 'title', 'Ready to fetch', 'table_id', pg_temp.id_of('tables', 'repairs'),
        'filter', '{"stage": "ready"}'::jsonb),
      jsonb_build_object('kind', 'donut', 'title', 'Repairs by stage', 'table_id', pg_temp.id_of('tables', 'repairs'),
        'group_by', 'stage'),
      jsonb_build_object('kind', 'bar', 'title', 'Hours by repair', 'table_id', pg_temp.id_of('tables', 'repairs'),
        'group_by', 'name', 'measure_op', 'sum', 'measure_key', 'hours'),
      jsonb_build_object('kind', 'line', 'title', 'Price by order date',
        'table_id', pg_temp.id_of('tables', 'sailOrders'), 'group_by', 'ordered', 'measure_op', 'sum',
        'measure_key', 'price'),
      jsonb_build_object('kind', 'cards', 'title', 'Your repairs', 'table_id', pg_temp.id_of('tables', 'repairs')),
      jsonb_build_object('kind', 'table', 'title', 'Your sails from Osaka', 'table_id', pg_temp.id_of('tables', 'sailOrders')),
      jsonb_build_object('kind', 'list', 'table_id', pg_temp.id_of('tables', 'bookings'), 'fields',
        '["service", "starts_at"]'::jsonb),
      jsonb_build_object('kind', 'kind', 'title', 'Who works here', 'table_id', pg_temp.id_of('tables', 'crew'))),
    timestamptz '2025-02-02Z');

insert into store.portal_tables (portal_id, table_id, sort, names_via, visible_fields, editable_fields, comments, stage)
select pg_temp.row_id('portal', portal), pg_temp.id_of('tables', key), sort, names_via, fields::text[], '{}', comments,
  case when key = 'repairs' then '{"field": "stage", "stages": [{"key": "todo", "label": "To do"},
    {"key": "waiting", "label": "Waits for the weather"}, {"key": "in_work", "label": "In work"},
    {"key": "ready", "label": "Ready"}]}'::jsonb end
from (values
  (1, 1, 'invoices', 'client', '{name, total, due, status, paper}', false),
  (1, 2, 'sailOrders', 'client', '{name, price, ordered}', false),
  (1, 3, 'repairs', 'client', '{name, stage, ready, photos}', true),
  (1, 4, 'bookings', 'client', '{service, starts_at, status}', false),
  (2, 1, 'repairs', 'client', '{name, stage, hours, ready, photos}', true),
  (2, 2, 'sailOrders', 'client', '{name, price, ordered}', false),
  (2, 3, 'bookings', 'client', '{service, starts_at, status}', false),
  (2, 4, 'crew', null, '{name, email, phones}', false)
) tables (portal, sort, key, names_via, fields, comments);

insert into store.portal_clients (portal_id, user_id, record_id)
select pg_temp.row_id('portal', portal), pg_temp.id_of('people', person), pg_temp.client(client)
from (values ('ada', 1), ('cleo', 2)) clients (person, client), generate_series(1, 2) portal;

insert into site.spaces (organization_id, time_zone, style, contact, links, website, booking, services,
  consult_service_id)
values (pg_temp.harbor(), 'America/Los_Angeles', '{
    "welcome": "Berths, repairs and winter storage on the quiet side of the lake.",
    "description": "Harbor & Pine looks after 140 boats, from dinghies to old wooden ketches.",
    "accent": "#0f766e", "logo_path": "/icons/anchor.png",
    "footer_links": [{"label": "Call the dock office", "url": "tel:+12065550100"}]}',
  '{"email": "office@harbor.example", "phone": "+1 206 555 0100", "address": "12 Pine Landing, Seattle",
    "hours": "Every day, 7:00 to 19:00"}',
  '[{"label": "YouTube", "href": "https://www.youtube.com/@harbor-example"}]', 'https://harbor.example',
  '{"key": "harbor", "title": "Book a launch"}',
  '[{"id": "launch", "name": "Launch", "description": "We put your boat into the water.", "minutes": 60},
    {"id": "survey", "name": "Survey", "description": "An hour with our surveyor, and his report.", "minutes": 90}]',
  'survey');

insert into site.numbers (organization_id, sort_order, source, table_id, title, path, status_field, is_owed)
select pg_temp.harbor(), n, source, pg_temp.id_of('tables', key), title, path, status_field, is_owed
from (values
  (1, 'appointments', 'bookings', 'Appointments', '/appointments', 'status', false),
  (2, 'table', 'invoices', 'Invoices', null, 'status', true),
  (3, 'table', 'repairs', 'Repairs', '/workspace/tasks', null, false)
) numbers (n, source, key, title, path, status_field, is_owed);

select pg_temp.add_section('harbor', path, label, layer, audience, sort, purpose) from (values
  (0, '/', 'Home', 'marketing', 'public', null),
  (1, '/resources', 'Good to know', 'public', 'public', 'Tides, rules of the harbor and price lists'),
  (10, '/portal', 'Your boat', 'portal', 'clients', 'All that we do for you, in one place'),
  (11, '/portal/messages', 'Messages', 'portal', 'clients', 'conversations between each client and the company'),
  (12, '/portal/documents', 'Documents', 'portal', 'clients', 'the files shared with each client'),
  (13, '/portal/billing', 'Bills', 'portal', 'clients', 'the payments each client made'),
  (14, '/portal/support', 'Help', 'portal', 'clients', 'how a client gets help'),
  (20, '/workspace', 'Yard', 'workspace', 'members', 'Where we work together'),
  (21, '/workspace/tasks', 'Jobs', 'workspace', 'members', 'What is to be done'),
  (40, '/account', 'Account', 'account', 'identified', 'Your name, picture and password')
) sections (sort, path, label, layer, audience, purpose);

select pg_temp.add_placement('harbor', '/resources', 1, 'file', 'tides', 'Tide table', 'For the whole year');
select pg_temp.add_placement('harbor', '/workspace/tasks', 1, 'capture_sheet', 'daily-close', 'Daily close');

analyze;
