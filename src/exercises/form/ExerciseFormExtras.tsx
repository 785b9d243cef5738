/*
 * Shows the optional parts of an exercise as tiles, each of which opens or closes its section
 * below. Text, difficulty and the video link go into the draft through onChange, while the photo
 * goes through its own object with its upload state and error. Which sections are open is decided
 * by the parent through onShow. Two effects act on the result: one opens the video section when
 * its problem must be seen, the other scrolls to what has just appeared.
 */
import { useContext, useEffect, useRef } from 'react';
import { DifficultyBars, DifficultyOptions } from '@/exercises/media/DifficultyBars';
import { ExercisePhoto } from '@/exercises/media/ExercisePhoto';
import { ExerciseVideo } from '@/exercises/media/ExerciseVideo';
import { VIDEO_DOMAINS, VIDEO_LINK_HINT, validateVideoLink } from '@/model/exercises/videoLinks';
import { Button } from '@/ui/controls/Button';
import { FileChooser } from '@/ui/forms/FileChooser';
import { FormField, FormProblem, ProblemsShownContext } from '@/ui/forms/FormField';
import { Textarea } from '@/ui/forms/Textarea';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import type { DraftProps } from './ExerciseFormSteps';
import { FormTile } from './FormTile';
import type { FormPhoto } from './useFormPhoto';

/**
 * The order here is the order of the tiles. A null icon makes the tile draw the difficulty bars at
 * the draft's current level.
 */
const EXERCISE_FORM_EXTRAS = [
  { key: 'difficulty', label: 'Уровень', icon: null },
  { key: 'description', label: 'Техника', icon: 'notes' },
  { key: 'photo', label: 'Фото', icon: 'camera' },
  { key: 'video', label: 'Видео', icon: 'video' },
] as const;

/**
 * Derived from the keys above, so a new entry will not compile until the filled record covers it
 * too.
 */
export type ExerciseExtra = (typeof EXERCISE_FORM_EXTRAS)[number]['key'];

interface ExerciseFormExtrasProps extends DraftProps {
  readonly photo: FormPhoto;
  /**
   * Ordered by opening, with the latest last; the scrolling below reads that last element.
   */
  readonly open: readonly ExerciseExtra[];
  readonly onShow: (extra: ExerciseExtra, shown: boolean) => void;
}

/** The optional parts of the form, each opened by its tile. */
export function ExerciseFormExtras({ draft, onChange, photo, open, onShow }: ExerciseFormExtrasProps) {
  const section = useRef<HTMLDivElement>(null);
  const name = draft.name.trim();
  // Marks tiles that hold something even while their section is closed. Difficulty always has a
  // value, so only a level other than beginner counts as filled.
  const filled: Record<ExerciseExtra, boolean> = {
    difficulty: draft.difficulty !== 'beginner',
    description: draft.description.trim() !== '',
    photo: photo.path !== undefined,
    video: draft.videoLink.trim() !== '',
  };

  // Checked whether or not the section is open, as a bad link can stay in the draft after its
  // section is closed. Then a bare FormProblem carries the problem in place of the field.
  const videoProblem = validateVideoLink(draft.videoLink);
  const mustShowVideo = useContext(ProblemsShownContext) && videoProblem !== null && !open.includes('video');
  // Has no dependency list and so runs after every render, but it cannot loop: once onShow has
  // added video to open, mustShowVideo is false. Closing the section while the problem is being
  // shown opens it again.
  useEffect(() => {
    if (mustShowVideo) onShow('video', true);
  });

  // They stand at the form's end: what has just been opened or uploaded would be hidden behind its button.
  const newest = open.length > 0 && `${open.at(-1)} ${photo.path}`;
  // The key joins the last opened section with the photo path, so it changes on opening a section
  // and on a finished upload: "photo undefined" becomes "photo a.jpg". With nothing open it is
  // false and nothing scrolls.
  useEffect(() => {
    // With nearest the browser scrolls no further than needed, and not at all if the block is
    // already in view.
    if (newest) section.current?.scrollIntoView({ block: 'nearest' });
  }, [newest]);

  // The player is rendered only for a link without a problem, so a half-typed address that fails
  // validation is not passed to it.
  return (
    <div ref={section} className="stack">
      <fieldset className="form-tiles">
        <legend className="form-field__label">Необязательно</legend>
        {EXERCISE_FORM_EXTRAS.map(({ key, label, icon }) => (
          <FormTile
            key={key}
            icon={icon ? <Icon name={icon} size={20} /> : <DifficultyBars level={draft.difficulty} size={20} />}
            selected={open.includes(key)}
            filled={filled[key]}
            data-testid={`ex-extra-${key}`}
            onClick={() => onShow(key, !open.includes(key))}
          >
            {label}
          </FormTile>
        ))}
      </fieldset>
      {open.includes('difficulty') && (
        <DifficultyOptions chosen={[draft.difficulty]} onPress={(difficulty) => onChange({ difficulty })} />
      )}
      {open.includes('description') && (
        <Textarea
          fullWidth
          rows={3}
          aria-label="Описание техники"
          placeholder="Как выполнять"
          value={draft.description}
          onChange={({ target }) => onChange({ description: target.value })}
        />
      )}
      {open.includes('photo') && <PhotoSection photo={photo} alt={name || 'Фото упражнения'} />}
      {open.includes('video') ? (
        <>
          <FormField label="Видео техники" problem={videoProblem} helperText={VIDEO_LINK_HINT}>
            <TextInput
              inputMode="url"
              autoCapitalize="none"
              autoComplete="off"
              autoCorrect="off"
              spellCheck={false}
              title={VIDEO_LINK_HINT}
              placeholder={`https://${VIDEO_DOMAINS.youtubeShort}/…`}
              data-testid="ex-video-url"
              value={draft.videoLink}
              onChange={({ target }) => onChange({ videoLink: target.value })}
            />
          </FormField>
          {!videoProblem && <ExerciseVideo link={draft.videoLink} title={name || 'Упражнение'} />}
        </>
      ) : (
        <FormProblem problem={videoProblem} />
      )}
    </div>
  );
}

/**
 * During an upload the pick button is disabled and the remove button hidden, so neither can change
 * the photo until it ends.
 */
function PhotoSection({ photo, alt }: { readonly photo: FormPhoto; readonly alt: string }) {
  // Lets the visible button open the file dialog by clicking the chooser's input.
  const chooser = useRef<HTMLInputElement>(null);
  const pickLabel = photo.path ? 'Заменить' : 'Выбрать';
  return (
    <div className="stack stack--tight">
      <div className="row row--wrap">
        {photo.path && <ExercisePhoto path={photo.path} size={96} alt={alt} zoomable />}
        <FileChooser ref={chooser} accept="image/*" testId="ex-photo-input" onPick={photo.pick} />
        <Button
          variant="secondary"
          size="sm"
          disabled={photo.uploading}
          data-testid="ex-photo-pick"
          onClick={() => chooser.current?.click()}
        >
          <Icon name="camera" size={18} />
          {photo.uploading ? 'Загружаем…' : pickLabel}
        </Button>
        {photo.path && !photo.uploading && (
          <Button variant="ghost" size="sm" data-testid="ex-photo-remove" onClick={photo.clear}>
            Убрать
          </Button>
        )}
      </div>
      {photo.error && (
        <p className="error-text" role="alert">
          {photo.error}
        </p>
      )}
    </div>
  );
}
