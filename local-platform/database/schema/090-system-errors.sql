create table ops.system_errors (
  id uuid primary key default gen_random_uuid(),
  kind text not null,
  source_app text,
  source_feature text,
  route text,
  error_type text,
  error_text text,
  traceback text,
  context jsonb,
  occurred_at timestamptz not null,
  user_id uuid,
  test_run_id uuid
);

-- Who reports, and in which test run, is taken from the request and never from the report.
create function ops.record_system_error(p_error jsonb) returns uuid language sql security definer
begin atomic
  insert into ops.system_errors (kind, source_app, source_feature, route, error_type, error_text, traceback, context,
    occurred_at, user_id, test_run_id)
  values (p_error ->> 'kind', p_error ->> 'source_app', p_error ->> 'source_feature', p_error ->> 'route',
    p_error ->> 'error_type', p_error ->> 'error_text', p_error ->> 'traceback', p_error -> 'context',
    coalesce((p_error ->> 'occurred_at')::timestamptz, now()), auth.uid(), private.request_header('x-orvek-test-run')::uuid)
  returning id;
end;
