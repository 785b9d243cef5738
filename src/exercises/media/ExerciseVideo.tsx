/*
 * Plays an exercise's video, either in a provider's frame or as a file in the browser's own
 * player. A file starts by itself and is muted, since browsers commonly block autoplay with sound.
 * A link to the video stands below a frame from the start, but below a file only after it has
 * failed.
 */
import { type MouseEvent, useState } from 'react';
import { openExternalLink } from '@/core/telegram/telegramLinks';
import { isTelegramMiniApp } from '@/core/telegram/webApp';
import { normalizeVideoLink, parseVideoLink, VIDEO_PROVIDER_NAMES } from '@/model/exercises/videoLinks';
import { classNames } from '@/ui/classNames';
import { Callout } from '@/ui/notices/Callout';
import './ExerciseVideo.css';

interface ExerciseVideoProps {
  readonly link: string | null | undefined;
  readonly title: string;
}

/** Nothing, unless the link is one that `parseVideoLink` knows. */
export function ExerciseVideo({ link, title }: ExerciseVideoProps) {
  // Keeps the address that failed and not a flag, so a new link needs no reset: if a.mp4 fails and
  // the link becomes b.mp4, the two addresses differ and the player is back in the same render.
  const [failedSrc, setFailedSrc] = useState<string | null>(null);
  const video = parseVideoLink(link);
  // Stands after the hook, which must run on each render. The check of `link` also narrows its
  // type for `normalizeVideoLink` below.
  if (!link || !video) return null;
  // Only the file player reports an error, so this stays false for a frame. A frame gives no
  // dependable sign of failure, which is why its link is always there.
  const failed = failedSrc === video.src;
  return (
    <div className="exercise-video" data-testid="exercise-video">
      {video.kind === 'embed' && (
        <iframe
          // A frame that is sent to another address adds a step to the browser's history, and Back would undo that.
          key={video.src}
          className={classNames('exercise-video__frame', video.portrait && 'exercise-video__frame--portrait')}
          data-testid="exercise-video-embed"
          src={video.src}
          title={`Видео: ${title}`}
          loading="lazy"
          allow="encrypted-media; picture-in-picture; fullscreen"
          referrerPolicy="strict-origin-when-cross-origin"
        />
      )}
      {video.kind === 'file' && !failed && (
        <video
          className="exercise-video__file"
          data-testid="exercise-video-file"
          src={video.src}
          aria-label={`Видео: ${title}`}
          autoPlay
          muted
          loop
          playsInline
          controls
          preload="metadata"
          onError={() => setFailedSrc(video.src)}
        />
      )}
      {failed && (
        <Callout tone="danger" testId="exercise-video-failed">
          Видео не открылось. Попробуйте по ссылке ниже.
        </Callout>
      )}
      {(video.kind === 'embed' || failed) && (
        <a
          className="exercise-video__open"
          data-testid="exercise-video-open"
          href={normalizeVideoLink(link)}
          target="_blank"
          rel="noopener noreferrer"
          onClick={openThroughTelegram}
        >
          {video.kind === 'embed'
            ? `Не загружается? Открыть в ${VIDEO_PROVIDER_NAMES[video.provider]}`
            : 'Открыть видео'}
        </a>
      )}
    </div>
  );
}

/** Elsewhere the link opens by itself, and tells the other site nothing about this one. */
function openThroughTelegram(event: MouseEvent<HTMLAnchorElement>) {
  if (!isTelegramMiniApp()) return;
  // Without this the browser would follow the link as well, and the video would open twice.
  event.preventDefault();
  // `currentTarget` is the anchor that holds the handler, whatever was pressed inside it, and its
  // `href` property is the full address.
  openExternalLink(event.currentTarget.href);
}
