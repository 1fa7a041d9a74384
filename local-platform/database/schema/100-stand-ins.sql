-- This database has one connection and no timers, so it never times out or waits for a lock. These say that it did.

create function stand_in.statement_timeout() returns void language plpgsql as $$
begin raise 'canceling statement due to statement timeout' using errcode = '57014'; end $$;

create function stand_in.lock_timeout() returns void language plpgsql as $$
begin raise 'canceling statement due to lock timeout' using errcode = '55P03'; end $$;

create function stand_in.deadlock() returns void language plpgsql as $$
begin raise 'deadlock detected' using errcode = '40P01'; end $$;

create function stand_in.serialization_failure() returns void language plpgsql as $$
begin raise 'could not serialize access due to concurrent update' using errcode = '40001'; end $$;
