-- This database has one connection and no timers, so it never times out. This says that it did.

create function stand_in.statement_timeout() returns void language plpgsql as $$
begin raise 'canceling statement due to statement timeout' using errcode = '57014'; end $$;
