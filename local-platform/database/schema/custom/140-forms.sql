-- Forms, what is captured through them, the tokens that let strangers reach them, and buttons.

create table store.forms (
  id uuid primary key,
  organization_id uuid not null references iam.organizations,
  table_id uuid not null references store.records on delete cascade,
  title text not null,
  slug text,
  -- Each names its field in `key`.
  questions jsonb not null,
  presentation jsonb not null,
  submission_cap integer,
  quarantine_rule_id uuid references store.views,
  notify_rule_id uuid references store.views,
  unique (organization_id, slug)
);
call private.open_to_members('store.forms', 'select, insert, update');

create function custom.form_declare(
  p_organization_id uuid, p_table_id uuid, p_title text, p_questions jsonb, p_presentation jsonb,
  p_submission_cap integer,
  p_quarantine_rule_id uuid, p_notify_rule_id uuid, p_form_id uuid, p_slug text
) returns jsonb language sql
begin atomic
  select store.table_in(p_organization_id, p_table_id);
  select store.known_field(store.fields_of(p_table_id), question ->> 'key')
  from jsonb_array_elements(p_questions) question;
  insert into store.forms values (coalesce(p_form_id, gen_random_uuid()), p_organization_id, p_table_id, p_title,
    p_slug, p_questions,
    p_presentation, p_submission_cap, p_quarantine_rule_id, p_notify_rule_id)
  on conflict (id) do update set organization_id = p_organization_id, table_id = p_table_id, title = p_title,
    slug = p_slug,
    questions = p_questions, presentation = p_presentation, submission_cap = p_submission_cap,
    quarantine_rule_id = p_quarantine_rule_id, notify_rule_id = p_notify_rule_id
  returning jsonb_build_object('form_id', id, 'slug', slug);
end;

create table store.captures (
  organization_id uuid not null references iam.organizations,
  form_id uuid references store.forms on delete cascade,
  client_key text,
  record_id uuid not null references store.records on delete cascade,
  circumstances jsonb not null,
  primary key (form_id, client_key)
);
call private.open_to_members('store.captures', 'select, insert');

-- A capture that is sent again, as after a lost answer, writes nothing more.
create function custom.capture_submit(
  p_organization_id uuid, p_sheet_id uuid, p_client_key text, p_payload jsonb, p_files jsonb, p_device jsonb,
  p_captured_at timestamptz, p_location jsonb
) returns jsonb language plpgsql as $$
declare
  form store.forms := (select one from store.forms one where id = p_sheet_id and organization_id = p_organization_id);
  written_id uuid := (select record_id from store.captures where form_id = form.id and client_key = p_client_key);
  is_repeat boolean := written_id is not null;
begin
  if form.id is null then
    raise 'There is no form %.', p_sheet_id using errcode = '02000';
  elsif not is_repeat then
    if (select count(*) from store.captures where form_id = form.id) >= form.submission_cap then
      raise 'This form takes no more answers.' using errcode = '54000';
    end if;
    perform store.known_field(form.questions, key) from jsonb_object_keys(p_payload) key;
    written_id := custom.record_write(p_organization_id, form.table_id, p_payload);
    insert into store.captures values (p_organization_id, form.id, p_client_key, written_id,
      jsonb_build_object('files', p_files, 'device', p_device, 'captured_at', p_captured_at, 'location', p_location));
  end if;
  return jsonb_build_array(jsonb_build_object('record_id', written_id, 'repeated', is_repeat));
end $$;

-- Only a secret's digest is kept.
create table store.tokens (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  digest bytea not null unique,
  mode text not null check (mode in ('read', 'submit')),
  allowed_origins text[],
  form_id uuid references store.forms on delete cascade,
  saved_view_id uuid references store.views on delete cascade,
  record_id uuid references store.records on delete cascade,
  expires_at timestamptz not null
);
call private.open_to_members('store.tokens', 'select, insert');

create function store.digest(p_secret text)
returns bytea language sql stable return sha256(convert_to(p_secret, 'utf8'));

create function custom.anon_token_issue(
  p_organization_id uuid, p_mode text, p_allowed_origins text[], p_form_id uuid, p_saved_view_id uuid, p_record_id uuid,
  p_expires_at timestamptz
) returns jsonb language plpgsql as $$
declare
  secret text := replace(gen_random_uuid()::text || gen_random_uuid(), '-', '');
  token store.tokens;
begin
  perform store.seen_record(p_organization_id, p_record_id) where p_record_id is not null;
  perform store.view_in(p_organization_id, p_saved_view_id, 'view') where p_saved_view_id is not null;
  if p_form_id is not null and not exists (select from store.forms
    where id = p_form_id and organization_id = p_organization_id) then
    raise 'There is no form %.', p_form_id using errcode = '02000';
  end if;
  insert into store.tokens (organization_id, digest, mode, allowed_origins, form_id, saved_view_id, record_id,
    expires_at)
  values (p_organization_id, store.digest(secret), p_mode, p_allowed_origins, p_form_id, p_saved_view_id, p_record_id,
    coalesce(p_expires_at, now() + interval '30 days'))
  returning * into token;
  return jsonb_build_array(to_jsonb(token) - 'digest' || jsonb_build_object('secret', secret));
end $$;

-- Whoever holds the secret may ask, so it runs as its owner. Its one refusal does not tell what was wrong.
create function custom.anon_token_verify(p_secret text, p_origin text, p_required_mode text)
returns jsonb language plpgsql stable security definer as $$
declare
  binding jsonb := (
    select to_jsonb(token) - 'digest' from store.tokens token
    where digest = store.digest(p_secret) and expires_at > now() and mode = coalesce(p_required_mode, mode)
      and (allowed_origins is null or p_origin = any (allowed_origins)));
begin
  if binding is null then
    raise 'This link is not valid here, or not any more.' using errcode = '42501';
  end if;
  return jsonb_build_array(binding);
end $$;
grant execute on function custom.anon_token_verify to anon;

-- A value as part of an address, where it must not change what the address means.
create function store.in_address(p_text text) returns text language sql stable
return (
  select coalesce(string_agg(case when letter ~ '[A-Za-z0-9_~-]' then letter
    else regexp_replace(upper(encode(convert_to(letter, 'utf8'), 'hex')), '(..)', '%\1', 'g') end, '' order by n), '')
  from string_to_table(p_text, null) with ordinality letters (letter, n));

-- The field's `config.button` says in `do` what a press does.
create function custom.button_press(p_organization_id uuid, p_record_id uuid, p_field_id uuid)
returns jsonb language plpgsql as $$
declare
  document jsonb := (store.seen_record(p_organization_id, p_record_id)).document;
  home_id uuid := custom.record_table(p_organization_id, p_record_id);
  button jsonb := store.known_field(store.fields_of(home_id), p_field_id::text) -> 'config' -> 'button';
  address text := button ->> 'url';
  field jsonb;
begin
  case button ->> 'do'
    when 'open_url' then
      for field in select jsonb_array_elements(store.fields_of(home_id)) loop
        address := replace(address, format('{{%s}}', field ->> 'id'), store.in_address(document ->> (field ->> 'key')));
      end loop;
      return jsonb_build_object('do', 'open_url', 'url', address);
    when 'run_action' then
      perform custom.record_update(p_organization_id, p_record_id, (
        select action -> 'set' from jsonb_array_elements(custom.row_actions(p_organization_id, home_id)) action
        where action -> 'id' = button -> 'action_id'));
      return jsonb_build_object('do', 'run_action',
        'result', jsonb_build_object('records', jsonb_build_array(jsonb_build_object('record_id', p_record_id))));
    when 'add_row' then
      -- `prefill` names, by the new row's field key, the field of this row that fills it.
      return jsonb_build_object('do', 'add_row', 'record_id', custom.record_write(p_organization_id,
        coalesce((button ->> 'table_id')::uuid, home_id),
        (select coalesce(jsonb_object_agg(key, document -> value), '{}') from jsonb_each_text(button -> 'prefill'))));
    else
      raise 'This button has nothing that this store can do.' using errcode = '0A000';
  end case;
end $$;
