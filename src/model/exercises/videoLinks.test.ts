/*
 * Checks which typed links become the address of a frame or a file, and which are refused.
 * Accepted links are compared with the rebuilt address, so a change in its form shows up here.
 * Refused ones go through both the parser and the validator, which have to agree.
 */
import { expect, it } from 'vitest';
import { parseVideoLink, validateVideoLink } from './videoLinks';

/**
 * Eleven characters, with both the underscore and the hyphen that the id pattern lets through.
 */
const ID = 'aB3_dE6-hI9';
const HEX = '0123456789abcdef0123456789abcdef';
const YOUTUBE = `https://www.youtube-nocookie.com/embed/${ID}?playsinline=1&rel=0`;
const VK = 'https://vk.com/video_ext.php?oid=-12&id=34&hd=2';

// Where both are given, t wins over start: 1m30s makes 90 although start says 5. Neither t=0 nor
// t=soon leaves a start in the address.
it.each([
  [` youtu.be/${ID} `, YOUTUBE, false],
  [`https://m.youtube.com/watch?v=${ID}&t=1m30s&start=5`, `${YOUTUBE}&start=90`, false],
  [`http://youtube.com/live/${ID}?start=45`, `${YOUTUBE}&start=45`, false],
  [`https://youtube.com/embed/${ID}?t=0`, YOUTUBE, false],
  [`https://youtube.com/shorts/${ID}?t=soon`, YOUTUBE, true],
  [`https://rutube.ru/video/private/${HEX.toUpperCase()}/?p=k_1`, `https://rutube.ru/play/embed/${HEX}?p=k_1`, false],
  [`https://rutube.ru/shorts/${HEX}?p=a%26b`, `https://rutube.ru/play/embed/${HEX}`, true],
  ['https://vkvideo.ru/video-12_34?hash=%22x', VK, false],
  ['https://vk.ru/feed?z=clip-12_34%2Fabc', VK, true],
  ['https://vk.com/video_ext.php?oid=-12&id=34&hash=Ab1', `${VK}&hash=Ab1`, false],
])('%s plays in a frame', (link, src, portrait) => {
  expect(parseVideoLink(link)).toMatchObject({ kind: 'embed', src, portrait });
});

it('a file plays by itself', () => {
  expect(parseVideoLink('gym.example/squat.MP4?v=2')).toEqual({
    kind: 'file',
    src: 'https://gym.example/squat.MP4?v=2',
  });
});

// In the VK row %26 is decoded to an ampersand, so the owner reads "1&x" and fails the digits
// check instead of adding a parameter.
it.each([
  'javascript:alert(1)//youtube.com/a.mp4',
  'data:text/html,a.mp4',
  `https://notyoutube.com/watch?v=${ID}`,
  `https://youtube.com.evil.example/watch?v=${ID}`,
  `https://www.youtu.be/${ID}`,
  `https://name@youtube.com/watch?v=${ID}`,
  'https://youtube.com@evil.example/a.mp4',
  `https://youtu.be/${ID}x`,
  'https://vk.com/video_ext.php?oid=1%26x&id=2',
  'http://gym.example/squat.mp4',
  'https://gym.example/squat.avi',
  'приседания без ссылки',
])('%s is refused', (link) => {
  expect(parseVideoLink(link)).toBeNull();
  expect(validateVideoLink(link)).toMatch(/^Не узнаю ссылку\./);
});

it('no link is no error, and the length counts the scheme that is added', () => {
  expect(validateVideoLink('  ')).toBeNull();
  expect(validateVideoLink('gym.example/'.padEnd(492, 'a').concat('.mp4'))).toBe('Ссылка слишком длинная');
});
