/*
 * Edits one program in place: its name, settings and days, and, when it is opened for a client,
 * offers the button that gives it to him. The name lives in a local draft that is stored on blur,
 * on page leave, and before going back or assigning. Settings go through a form in a modal, and
 * the days are left to ProgramDays. The chips and the shop banner show current values and all open
 * that same modal.
 */
import { useState } from 'react';
import { usePageLeave } from '@/core/polling/usePageLeave';
import { isBlank } from '@/core/text/isBlank';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatRubleAmount } from '@/model/money/amounts';
import { hasExercises, NEW_PROGRAM_NAME } from '@/model/programs/newProgram';
import { programGoalTypeLabel } from '@/model/programs/programSettings';
import type { Program, ProgramSale } from '@/model/records/program';
import { byId } from '@/model/slices/sliceIndex';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Chip } from '@/ui/controls/Chip';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { BackButton } from '@/ui/dialogs/BackButton';
import { Modal } from '@/ui/dialogs/Modal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { Icon } from '@/ui/icons/Icon';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { useToast } from '@/ui/notices/ToastProvider';
import { ProgramDays } from './ProgramDays';
import { ProgramSettingsForm } from './ProgramSettingsForm';
import './ProgramEditor.css';

interface ProgramEditorProps {
  readonly program: Program;
  /** Made blank a moment ago: its name waits to be typed over. */
  readonly fresh: boolean;
  readonly backTo: string;
  readonly onBack: () => void;
  /**
   * Undefined when the program isn't being edited for a client, and then the assign button isn't
   * drawn. The name is used only in the hint under it.
   */
  readonly assignTo: { readonly clientName: string; readonly onAssign: (programId: string) => void } | undefined;
}

/** Every change is made at once; there is nothing to save. */
export function ProgramEditor({ program, fresh, backTo, onBack, assignTo }: ProgramEditorProps) {
  const clients = useAppSelector((state) => state.clients);
  const { updateProgram } = useAppActions();
  const { showToast } = useToast();
  // Null means that there is no draft and the field shows the stored name. An emptied field is
  // still a draft, which is why the input falls back with `??`: with `||` the old name would jump
  // back as soon as the last letter was erased.
  const [typedName, setTypedName] = useState<string | null>(null);
  // The form always starts from the current program, so there is no record to hold. The value true
  // only serves to open the sheet, whose key then also keys the form.
  const settings = useRecordSheet<true>();
  const openSettings = () => settings.show(true);
  // Undefined both when the program has no clientId and when that client isn't in the list. In
  // either case the chip is inactive and the shop banner names nobody.
  const client = byId(clients).get(program.clientId ?? '');
  // `||` rather than `??`, so that an empty goal text also falls back to the label of the goal
  // type. If that is empty as well, the chip reads "Цель" and is inactive.
  const goal = program.goal || programGoalTypeLabel(program.goalType);

  // Stores the draft only if it changes something: " Сила " is stored as "Сила", while a blank or
  // unchanged name is dropped. Having no draft counts as blank, so this can be called at any time,
  // even when the field was never touched.
  function storeName() {
    const name = typedName?.trim() ?? '';
    if (!isBlank(name) && name !== program.name) updateProgram({ ...program, name });
  }
  // Uses storeName and not commitName: the text is stored, but the draft stays in the field in
  // case the page is returned to.
  usePageLeave(storeName);

  // Dropping the draft makes the field show program.name again, so a blank draft turns back into
  // the old name.
  function commitName() {
    storeName();
    setTypedName(null);
  }

  return (
    <>
      <BackButton
        to={backTo}
        onClick={() => {
          // The back gesture leaves without taking the focus from the field.
          commitName();
          // Comes after the commit, because leaving may remove the editor along with its draft.
          onBack();
        }}
      />
      <header className="program-editor__head">
        <h1 className="visually-hidden">{program.name}</h1>
        <input
          className="program-editor__name"
          aria-label="Название программы"
          autoComplete="off"
          enterKeyHint="done"
          data-testid="program-editor-name"
          // biome-ignore lint/a11y/noAutofocus: naming it is the first thing to do with a new program.
          autoFocus={fresh}
          value={typedName ?? program.name}
          onChange={({ target }) => setTypedName(target.value)}
          onFocus={({ target }) => fresh && program.name === NEW_PROGRAM_NAME && target.select()}
          onBlur={commitName}
          onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
        />
        <Icon name="edit" size={18} />
      </header>
      <div className="program-editor__facts row row--wrap">
        <Chip icon={<Icon name="clients" size={16} />} active={Boolean(client)} onClick={openSettings}>
          <span className="truncate">{client?.name ?? 'Клиент'}</span>
        </Chip>
        <Chip icon={<Icon name="target" size={16} />} active={goal !== ''} onClick={openSettings}>
          <span className="truncate">{goal || 'Цель'}</span>
        </Chip>
        <Chip icon={<Icon name="calendar" size={16} />} onClick={openSettings}>
          {formatDecimalComma(program.durationWeeks)} нед.
        </Chip>
      </div>
      <ShopBanner sale={program.sale} onlyFor={client?.name} onClick={openSettings} />
      <ProgramDays program={program} />
      {assignTo && (
        <div className="program-editor__assign">
          <Button
            size="lg"
            disabled={!hasExercises(program)}
            data-testid="program-editor-assign"
            data-usage="tap:programs.assign"
            onClick={() => {
              // The field may still hold an unsaved name, so it is stored before the program is
              // given to the client.
              commitName();
              assignTo.onAssign(program.id);
            }}
          >
            Выдать
          </Button>
          <p className="small muted" data-testid="program-editor-assign-hint">
            {hasExercises(program)
              ? `${assignTo.clientName} увидит программу у себя в «Тренировках».`
              : 'Добавьте хотя бы одно упражнение — тогда программу можно выдать.'}
          </p>
        </div>
      )}
      <Modal open={settings.open} title="Настройки программы" closeOnBackdrop={false} onClose={settings.close}>
        <ProgramSettingsForm
          key={settings.key}
          initial={program}
          clients={clients.filter(({ status }) => status !== 'deleted')}
          onCancel={settings.close}
          onSubmit={(edited) => {
            // The form hands back a whole program, and nothing from the modal reaches the store
            // before this point.
            updateProgram(edited);
            showToast('Программа обновлена');
            settings.close();
          }}
        />
      </Modal>
    </>
  );
}

interface ShopBannerProps {
  readonly sale: ProgramSale | undefined;
  /**
   * The name of the client the program is tied to, if there is one. It affects only the note.
   */
  readonly onlyFor: string | undefined;
  readonly onClick: () => void;
}

function ShopBanner({ sale, onlyFor, onClick }: ShopBannerProps) {
  // Comparing with true makes a program without sale data look the same as one whose sale is off.
  // TypeScript also follows this constant, so sale.price can be read below without another check.
  const onSale = sale?.onSale === true;
  return (
    <Card variant="flat-list">
      <ListRow
        className={classNames('program-editor__sale', onSale ? 'is-on' : 'is-off')}
        data-testid="program-editor-sale"
        leading={<ProfileRowIcon name="package" tone={onSale ? 'success' : 'primary'} />}
        trailing={
          onSale ? <b data-testid="program-editor-sale-price">{formatRubleAmount(sale.price)}</b> : <RowChevron />
        }
        onClick={onClick}
      >
        <RowText title={onSale ? 'В магазине' : 'Продавать в магазине'} note={shopNote(onSale, onlyFor)} />
      </ListRow>
    </Card>
  );
}

/**
 * A client's name takes precedence over the general texts, and the sale state then only changes
 * the tense. For a client X the note is "Видит только X" on sale and "Увидит только X" otherwise.
 */
function shopNote(onSale: boolean, onlyFor: string | undefined): string {
  if (onlyFor) return `${onSale ? 'Видит' : 'Увидит'} только ${onlyFor}`;
  return onSale ? 'Клиенты покупают сами — сразу у них' : 'Клиенты купят программу сами, со своего счёта';
}
