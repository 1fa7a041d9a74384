-- When an organization works.
create schema appointment;
grant usage on schema appointment to authenticated, service_role;

-- The zone that it has chosen for its work, else that of its site. Everybody who is signed in may know it.
create function appointment.zone_state(p_organization_id uuid) returns jsonb
language plpgsql stable security definer as $$
begin
  return (
    select jsonb_build_object('zone', coalesce(settings ->> 'time_zone', (
      select time_zone from site.spaces where organization_id = p_organization_id)))
    from iam.organizations where id = p_organization_id);
end $$;
