/*
 * Joins the week grid and the panel of one day into a single editor of working hours. The stored
 * rules are turned into seven days on each render, and both children get that same week and the
 * same onSetDay, so an edit in one shows in the other once the rules change. Held here are just
 * the selected weekday and the palette; the palette is also kept in browser storage.
 */
import { useState } from 'react';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { readText, storeText } from '@/core/storage/storedValues';
import type { AvailabilityRule } from '@/model/records/schedule';
import { workingDayFromRules } from '@/model/schedule/hours/workingDay';
import { WEEKDAY_CHOICES } from '@/model/schedule/recurrence';
import { Button } from '@/ui/controls/Button';
import { Chip } from '@/ui/controls/Chip';
import { paletteById, WORKING_HOURS_PALETTE_KEY, WORKING_HOURS_PALETTES, type WorkingHoursPalette } from './palettes';
import { USUAL_DAY, WorkingDayPanel } from './WorkingDayPanel';
import { type SetDay, WorkingWeekGrid } from './WorkingWeekGrid';
import './WorkingHoursWeekEditor.css';

/**
 * The place in this list must equal the weekday number, since the week built from it is read as
 * week[weekday].
 */
const WEEKDAYS_SUNDAY_FIRST = [0, 1, 2, 3, 4, 5, 6];
const MONDAY_TO_FRIDAY = [1, 2, 3, 4, 5];

interface WorkingHoursWeekEditorProps {
  readonly rules: readonly AvailabilityRule[];
  readonly onSetDay: SetDay;
}

export function WorkingHoursWeekEditor({ rules, onSetDay }: WorkingHoursWeekEditorProps) {
  // Derived and never stored in state, so it cannot drift from the rules.
  const week = WEEKDAYS_SUNDAY_FIRST.map((weekday) => workingDayFromRules(rules, weekday));
  // Opens on the first working day in the order of WEEKDAY_CHOICES, or on Monday (1) when all days
  // are off. The initial function runs at mount alone, so later edits do not move the selection.
  const [selected, setSelected] = useState<number>(() => WEEKDAY_CHOICES.find(({ value }) => week[value])?.value ?? 1);
  const [palette, setPalette] = useState(() =>
    paletteById(readText(createBrowserStorage(), WORKING_HOURS_PALETTE_KEY)),
  );

  // The state recolours the editor now, the stored id brings the same palette back at the next
  // mount.
  function choosePalette(chosen: WorkingHoursPalette) {
    setPalette(chosen);
    storeText(createBrowserStorage(), WORKING_HOURS_PALETTE_KEY, chosen.id);
  }

  // Makes five separate calls, one for each weekday. The button is offered while there are no
  // rules at all, so no hours are overwritten.
  function fillWeekdays() {
    for (const weekday of MONDAY_TO_FRIDAY) onSetDay(weekday, USUAL_DAY);
  }

  return (
    <div className="hours-editor">
      <div className="stack">
        <WeekHead palette={palette} onChoose={choosePalette} />
        {rules.length === 0 && (
          <div className="hours-editor__empty" data-testid="working-hours-empty">
            <p className="small muted">
              Часы ещё не заданы. Проведите пальцем по строке дня — от начала до конца приёма. Или начните с заготовки и
              поправьте:
            </p>
            <Button size="sm" data-testid="working-hours-weekdays" onClick={fillWeekdays}>
              Будни 09:00–21:00
            </Button>
          </div>
        )}
        <WorkingWeekGrid week={week} selected={selected} palette={palette} onSelect={setSelected} onSetDay={onSetDay} />
      </div>
      <WorkingDayPanel week={week} weekday={selected} colors={palette.colorsOf(selected)} onSetDay={onSetDay} />
    </div>
  );
}

interface WeekHeadProps {
  readonly palette: WorkingHoursPalette;
  readonly onChoose: (palette: WorkingHoursPalette) => void;
}

/**
 * The active chip is found by comparing objects, not ids. That works because the chosen palette is
 * itself an element of WORKING_HOURS_PALETTES, whether it came from paletteById or from a chip.
 */
function WeekHead({ palette, onChoose }: WeekHeadProps) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <div className="row">
        <h3 className="grow">Неделя</h3>
        <Button
          variant="secondary"
          size="sm"
          aria-expanded={open}
          data-testid="working-hours-palette-toggle"
          onClick={() => setOpen(!open)}
        >
          <Swatch palette={palette} />
          Цвета: {palette.name}
          <span aria-hidden="true">{open ? '▴' : '▾'}</span>
        </Button>
      </div>
      {open && (
        <fieldset className="row row--wrap" aria-label="Расцветка">
          {WORKING_HOURS_PALETTES.map((option) => (
            <Chip
              key={option.id}
              active={option === palette}
              icon={<Swatch palette={option} />}
              data-testid="working-hours-palette"
              data-palette={option.id}
              onClick={() => onChoose(option)}
            >
              {option.name}
            </Chip>
          ))}
        </fieldset>
      )}
    </>
  );
}

function Swatch({ palette }: { readonly palette: WorkingHoursPalette }) {
  return <span className="hours-editor__swatch" style={{ background: palette.swatch }} />;
}
