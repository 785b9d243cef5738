-- Who may call what. PostgreSQL lets everybody execute a new function, so the rights of all of them
-- are set here in one sweep that no new function can be left out of.
do $$
declare
  v record;
begin
  for v in
    select p.oid::regprocedure as signature, n.nspname as schema, p.proname as name, p.provolatile <> 'v' as only_reads
    from pg_proc p join pg_namespace n on n.oid = p.pronamespace
    where n.nspname in ('public', 'app', 'deploy') and pg_get_userbyid(p.proowner) = current_user
      and not exists (select from pg_depend d where d.classid = 'pg_proc'::regclass and d.objid = p.oid and d.deptype = 'e')
  loop
    execute format('revoke all on routine %s from public, anon, authenticated', v.signature);
    -- Row rules run their helpers as the caller. Helpers that write are steps of procedures only.
    if v.schema = 'public' or (v.schema = 'app' and v.only_reads) then
      execute format('grant execute on routine %s to authenticated, service_role', v.signature);
    end if;
    -- The sign-in screen shows who invites before there is a user.
    if v.schema = 'public' and v.name in ('lookup_invite', 'friend_lookup') then
      execute format('grant execute on routine %s to anon', v.signature);
    end if;
  end loop;
end $$;

revoke all on all sequences in schema public from anon, authenticated;

-- The REST service of a hosted project remembers the catalogue.
notify pgrst, 'reload schema';
