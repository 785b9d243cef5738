// A link is recognised by its form alone. A player's address is built anew from checked pieces, so nothing that was
// typed reaches a frame as it stands.

type VideoProvider = 'youtube' | 'rutube' | 'vk';

interface EmbeddedVideo {
  readonly kind: 'embed';
  readonly provider: VideoProvider;
  readonly src: string;
  readonly portrait: boolean;
}

type ParsedVideo = EmbeddedVideo | { readonly kind: 'file'; readonly src: string };

export const VIDEO_PROVIDER_NAMES: Readonly<Record<VideoProvider, string>> = {
  youtube: 'YouTube',
  rutube: 'Rutube',
  vk: 'VK Видео',
};

export const VIDEO_LINK_HINT = 'Подойдёт ссылка на YouTube, Rutube, VK Видео или файл .mp4';
const VIDEO_LINK_MAX_LENGTH = 500;

export const VIDEO_DOMAINS = {
  youtubeShort: 'youtu.be',
  youtube: 'youtube.com',
  youtubeNoCookie: 'youtube-nocookie.com',
  rutube: 'rutube.ru',
  vk: 'vk.com',
  vkVideo: 'vkvideo.ru',
  vkNational: 'vk.ru',
} as const;

/**
 * The provider parsers return null for links they don't take, so the first one that answers wins.
 * What none of them takes is tried as a plain file.
 */
export function parseVideoLink(text: string | null | undefined): ParsedVideo | null {
  const url = readWebAddress(normalizeVideoLink(text ?? ''));
  if (!url) return null;
  const embed = parseYouTubeLink(url) ?? parseRutubeLink(url) ?? parseVkVideoLink(url);
  if (embed) return embed;
  // A file's address is used as typed, hence the demand for https, while an http link to a
  // provider is fine because its address is rebuilt. The extension is looked for in the path
  // alone, so "squat.MP4?v=2" passes.
  const isFile = url.protocol === 'https:' && /\.(mp4|webm|mov|m4v)$/i.test(url.pathname);
  return isFile ? { kind: 'file', src: url.href } : null;
}

/**
 * Running it twice changes nothing more, which lets validateVideoLink hand its normalized link to
 * parseVideoLink. A link with some other scheme keeps it and is turned down later by
 * readWebAddress.
 */
export function normalizeVideoLink(text: string): string {
  const link = text.trim();
  return link === '' || /^[a-z][a-z0-9+.-]*:/i.test(link) ? link : `https://${link}`;
}

/** Null when nothing is wrong; an empty link is none. */
export function validateVideoLink(text: string): string | null {
  const link = normalizeVideoLink(text);
  if (link === '') return null;
  if (link.length > VIDEO_LINK_MAX_LENGTH) return 'Ссылка слишком длинная';
  return parseVideoLink(link) ? null : `Не узнаю ссылку. ${VIDEO_LINK_HINT}`;
}

/** "90", "90s" or "1m30s", in seconds. */
function parseVideoStartTime(text: string | null | undefined): number | null {
  // A bare "90" is first made into "90s", then "1m30s" gives 60 + 30 = 90. Parts left out default
  // to 0, and so does everything when the text doesn't match.
  const [, hours = 0, minutes = 0, seconds = 0] =
    text?.replace(/^\d+$/, '$&s').match(/^(?:(\d+)h)?(?:(\d+)m)?(?:(\d+)s)?$/) ?? [];
  // The sum is taken before the "or", so a total of 0 becomes null and no start is added.
  return 3600 * Number(hours) + 60 * Number(minutes) + Number(seconds) || null;
}

function readWebAddress(link: string): URL | null {
  try {
    // The constructor throws on text that is no address, such as a host with spaces; the catch
    // turns that into null.
    const url = new URL(link);
    // A name before the host only serves to make a link look like another site's.
    return /^https?:$/.test(url.protocol) && !url.username && !url.password ? url : null;
  } catch {
    return null;
  }
}

function parseYouTubeLink(url: URL): EmbeddedVideo | null {
  const id = youTubeId(url);
  // The id is put into the new address without escaping, so it must match this pattern from end to
  // end.
  if (!id || !/^[\w-]{11}$/.test(id)) return null;
  // The start parameter is read when t is absent, not when t is unreadable.
  const start = parseVideoStartTime(url.searchParams.get('t') ?? url.searchParams.get('start'));
  const query = `playsinline=1&rel=0${start ? `&start=${start}` : ''}`;
  const src = `https://www.${VIDEO_DOMAINS.youtubeNoCookie}/embed/${id}?${query}`;
  return { kind: 'embed', provider: 'youtube', src, portrait: segmentsOf(url)[0] === 'shorts' };
}

function youTubeId(url: URL): string | null | undefined {
  // Compared exactly, without subdomains. The path begins with a slash, so the id is piece 1 of
  // the split.
  if (url.hostname === VIDEO_DOMAINS.youtubeShort) return url.pathname.split('/')[1];
  if (!isOnDomain(url, VIDEO_DOMAINS.youtube, VIDEO_DOMAINS.youtubeNoCookie)) return null;
  const [page = '', id] = segmentsOf(url);
  if (page === 'watch') return url.searchParams.get('v');
  return ['shorts', 'embed', 'live'].includes(page) ? id : null;
}

function parseRutubeLink(url: URL): EmbeddedVideo | null {
  const [page = '', ...rest] = segmentsOf(url);
  if (!isOnDomain(url, VIDEO_DOMAINS.rutube) || !['video', 'shorts', 'play'].includes(page)) return null;
  // The id may stand deeper in the path, as in /video/private/<id>/ or /play/embed/<id>, so all
  // segments after the page are searched.
  const id = rest.find((segment) => /^[0-9a-f]{32}$/i.test(segment));
  if (!id) return null;
  // A key with other characters, such as "a&b", is dropped, and the address is built without it.
  const key = url.searchParams.get('p') ?? '';
  const src = `https://${VIDEO_DOMAINS.rutube}/play/embed/${id.toLowerCase()}${/^[\w-]+$/.test(key) ? `?p=${key}` : ''}`;
  return { kind: 'embed', provider: 'rutube', src, portrait: page === 'shorts' };
}

/**
 * Captures the kind, the owner, which may be negative, and the number. It isn't anchored, so the
 * name is also found inside a longer path.
 */
const VK_VIDEO_NAME = /(video|clip)(-?\d+)_(\d+)/;

function parseVkVideoLink(url: URL): EmbeddedVideo | null {
  if (!isOnDomain(url, VIDEO_DOMAINS.vk, VIDEO_DOMAINS.vkVideo, VIDEO_DOMAINS.vkNational)) return null;
  const parameter = (name: string) => url.searchParams.get(name) ?? '';
  // The player's own address carries owner and id as parameters. Otherwise the name is sought in
  // the path and then in z: /feed?z=clip-12_34%2Fabc yields clip, -12 and 34. The slice drops the
  // full match in front of the three captures.
  const [page, owner = '', id = ''] =
    url.pathname === '/video_ext.php'
      ? ['video', parameter('oid'), parameter('id')]
      : ((url.pathname.match(VK_VIDEO_NAME) ?? parameter('z').match(VK_VIDEO_NAME))?.slice(1) ?? []);
  // Values taken from parameters haven't been through the name pattern, so both are checked here.
  // This also refuses empty ones when nothing was found.
  if (!/^-?\d+$/.test(owner) || !/^\d+$/.test(id)) return null;
  const hash = /^[0-9a-f]+$/i.test(parameter('hash')) ? `&hash=${parameter('hash')}` : '';
  const src = `https://${VIDEO_DOMAINS.vk}/video_ext.php?oid=${owner}&id=${id}&hd=2${hash}`;
  return { kind: 'embed', provider: 'vk', src, portrait: page === 'clip' };
}

function isOnDomain({ hostname }: URL, ...domains: string[]): boolean {
  // The added dot makes the match stop at a whole label: m.youtube.com is on youtube.com,
  // notyoutube.com isn't.
  return domains.some((domain) => hostname === domain || hostname.endsWith(`.${domain}`));
}

function segmentsOf(url: URL): string[] {
  return url.pathname.split('/').filter(Boolean);
}
