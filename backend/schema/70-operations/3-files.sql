-- File buckets and who may touch which path. All are private; the first folder of a path is the id of
-- the user it belongs to, and the second, where there is one, a card.

insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types)
select id, id, false, megabytes * 1048576, types::text[]
from (values
  ('avatars', 1, '{image/jpeg}'),
  ('exercise-photos', 5, '{image/jpeg}'),
  ('payment-receipts', 10, '{image/jpeg, image/png, image/webp, image/heic, image/heif, application/pdf}'),
  ('body-composition-pdfs', 10, '{image/jpeg, image/png, image/webp, image/heic, image/heif, application/pdf}'),
  ('body-measurement-photos', 10, '{image/jpeg}')
) as wanted (id, megabytes, types)
on conflict (id) do update
  set public = false, file_size_limit = excluded.file_size_limit, allowed_mime_types = excluded.allowed_mime_types;

create or replace function app.ids_of(p_card public.clients) returns jsonb
language sql immutable set search_path = '' as $$
  select to_jsonb(p_card.id) || coalesce(p_card.merged_ids, '[]')
$$;

-- A card's folder, and those of the cards merged into it: files are never moved.
create or replace function app.folders_of(p_card public.clients) returns setof text
language sql stable set search_path = '' as $$
  select p_card.coach_id::text || '/' || id from jsonb_array_elements_text(app.ids_of(p_card)) id
$$;

create or replace function app.lent_to(p_card public.clients) returns setof public.lent_folders
language sql stable set search_path = '' as $$
  select * from public.lent_folders where coach_id = p_card.coach_id and app.ids_of(p_card) ? client_id::text
$$;

-- Whether a stored file belongs to this card. Of what clients leave in a folder that was lent, only to whom it was.
create or replace function app.is_card_file(p_card public.clients, p_bucket text, p_path text, p_stored_at timestamptz)
returns boolean
language sql stable set search_path = '' as $$
  select coalesce(
    (select bool_or(app.ids_of(p_card) ? client_id::text) from public.lent_folders
     where coach_id = p_card.coach_id and p_stored_at between since and until
       and app.is_path_below(p_path, folder || case p_bucket when 'payment-receipts' then '' else '/client' end)),
    exists (select from app.folders_of(p_card) folder where app.is_path_below(p_path, folder)))
$$;

create or replace function app.is_own_file(p_path text) returns boolean
language sql stable set search_path = '' as $$
  select app.is_path_below(p_path, auth.uid()::text)
$$;

create or replace function app.may_read_file(p_bucket text, p_path text, p_stored_at timestamptz) returns boolean
language plpgsql stable security definer set search_path = '' as $$
begin
  if app.is_own_file(p_path) then return true; end if;
  case p_bucket
    when 'avatars' then
      return app.is_path_below(p_path, app.my_coach_id()::text) or exists (
        select from app.live_links where coach_id = auth.uid() and user_id::text = split_part(p_path, '/', 1));
    when 'exercise-photos' then
      return app.is_path_below(p_path, app.my_coach_id()::text);
    when 'payment-receipts' then
      return app.is_card_file(app.my_card(), p_bucket, p_path, p_stored_at);
    when 'body-composition-pdfs', 'body-measurement-photos' then
      -- A former card only as it was when he left it: it may be somebody else's by now.
      return app.is_card_file(app.my_card(), p_bucket, p_path, p_stored_at) or exists (
        select from public.client_past_links l join public.clients c on c.id = l.client_id
        where l.user_id = auth.uid() and p_stored_at <= l.ended_at and app.is_card_file(c, p_bucket, p_path, p_stored_at));
    else
      return false;
  end case;
end $$;

-- Where a client leaves files in a card's folder; null in buckets that take none from him.
create or replace function app.client_drop_folder(p_bucket text, p_card_folder text) returns text
language sql stable set search_path = '' as $$
  select case
    when p_bucket = 'payment-receipts' then p_card_folder
    when p_bucket in ('body-composition-pdfs', 'body-measurement-photos') and app.my_card_open() then p_card_folder || '/client'
  end
$$;

create or replace function app.may_replace_file(p_bucket text, p_path text) returns boolean
language sql stable security definer set search_path = '' as $$
  -- A token outlives its account.
  select app.is_own_file(p_path) and case p_bucket
    when 'avatars' then exists (select from auth.users where id = auth.uid())
    else app.is_coach()
  end
$$;

create or replace function app.may_add_file(p_bucket text, p_path text) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.may_replace_file(p_bucket, p_path)
    or app.is_path_below(p_path, app.client_drop_folder(p_bucket, me.coach_id::text || '/' || me.id::text))
  from app.my_card() me
$$;

-- A receipt that the coach has decided on is evidence and stays.
create or replace function app.may_delete_file(p_bucket text, p_path text, p_stored_at timestamptz) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_own_file(p_path) or (
    app.is_card_file(me, p_bucket, p_path, p_stored_at)
    and app.is_path_below(p_path, app.client_drop_folder(p_bucket, split_part(p_path, '/', 1) || '/' || split_part(p_path, '/', 2)))
    and not exists (
      select from public.payment_claims
      where p_bucket = 'payment-receipts' and coach_id = me.coach_id and receipt_path = p_path and status <> 'pending'))
  from app.my_card() me
$$;

-- The first folders under which the caller may read anything at all.
create or replace function app.my_file_roots() returns text[]
language sql stable security definer set search_path = '' as $$
  select array(
    select auth.uid() union select app.my_coach_id()
    union select coach_id from public.client_past_links where user_id = auth.uid()
    union select user_id from app.live_links where coach_id = auth.uid())::text[]
$$;

-- The host lists a folder by trying this rule on the whole bucket: the cheap test, made once, comes first.
drop policy if exists kestrova_read on storage.objects;
create policy kestrova_read on storage.objects for select to authenticated
using (case when split_part(name, '/', 1) = any ((select app.my_file_roots())::text[])
  then app.may_read_file(bucket_id, name, created_at) else false end);

drop policy if exists kestrova_add on storage.objects;
create policy kestrova_add on storage.objects for insert to authenticated
with check (app.may_add_file(bucket_id, name));

drop policy if exists kestrova_replace on storage.objects;
create policy kestrova_replace on storage.objects for update to authenticated
using (app.may_replace_file(bucket_id, name));

drop policy if exists kestrova_delete on storage.objects;
create policy kestrova_delete on storage.objects for delete to authenticated
using (app.may_delete_file(bucket_id, name, created_at));
drop function if exists app.may_delete_file(text, text);
drop function if exists app.my_folders();

-- The app removes the files of deleted cards, since no statement can. Gives the cards that still have some: those that
-- stay as tombstones, with what had been merged into them, and of the given ones those that are gone. A folder that holds
-- files of a living card is none of them.
create or replace function public.list_deleted_cards_with_files(p_gone uuid[]) returns text[]
language sql stable security definer set search_path = '' as $$
  select array(
    with known as (
      select c.status = 'deleted' as is_deleted, folder
      from public.clients c, lateral (select app.folders_of(c) union select folder from app.lent_to(c)) as its (folder)
      where coach_id = auth.uid())
    select split_part(folder, '/', 2) from (
      select folder from known where is_deleted
      union select format('%s/%s', auth.uid(), id) from unnest(p_gone) id
      except select folder from known where not is_deleted
    ) as abandoned (folder)
    where exists (
      select from storage.objects
      where bucket_id in ('payment-receipts', 'body-composition-pdfs', 'body-measurement-photos')
        and name collate "C" > folder || '/' and name collate "C" < folder || '0'))
$$;
