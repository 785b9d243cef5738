/** The switches of a card. A new one is a field of `ClientSwitches`, a line here and a column of the table. */
import { toDbIds } from '@/core/ids/dbIds';
import type { Row } from '@/core/rest/selectAll';
import type { ClientSwitches } from '@/model/records/client';
import { flagIfOn, idsIfAny, textIfFilled } from './columns';

type Field = keyof ClientSwitches;
type Value<Name extends Field> = ClientSwitches[Name] | undefined;
type Given = { readonly [Name in Field]?: Value<Name> };

interface Column<Name extends Field> {
  readonly column: string;
  readonly toColumn: (value: Value<Name>) => unknown;
  readonly fromColumn: (value: unknown) => Value<Name>;
}

const COLUMNS: { readonly [Name in Field]: Column<Name> } = {
  selfWorkouts: flag('self_workouts'),
  clientEditSets: flag('client_edit_sets'),
  clientEditExercises: flag('client_edit_exercises'),
  telegramReminder: flag('telegram_reminder'),
  telegramReminderTime: {
    column: 'telegram_reminder_time',
    toColumn: (time) => time ?? null,
    fromColumn: textIfFilled,
  },
  // On unless the card says otherwise.
  telegramBlockNoticeOff: {
    column: 'telegram_block_notice',
    toColumn: (isOff) => !isOff,
    fromColumn: (isOn) => flagIfOn(isOn === false),
  },
  shopEnabled: flag('shop_enabled'),
  shopHiddenVariantIds: {
    column: 'shop_hidden_variant_ids',
    toColumn: (ids = []) => toDbIds(ids),
    fromColumn: (ids) => idsIfAny('sv', ids),
  },
};

const FIELDS = Object.keys(COLUMNS).filter((name): name is Field => name in COLUMNS);

/** Only the switches that are given; one without a value is off. */
export function toSwitchColumns(switches: Given): Row {
  const entryOf = <Name extends Field>(name: Name) => [COLUMNS[name].column, COLUMNS[name].toColumn(switches[name])];
  return Object.fromEntries(FIELDS.filter((name) => name in switches).map(entryOf));
}

export function fromSwitchColumns(row: Row): Given {
  return Object.fromEntries(FIELDS.map((name) => [name, COLUMNS[name].fromColumn(row[COLUMNS[name].column])]));
}

function flag(column: string) {
  return { column, toColumn: (isOn: true | undefined) => isOn === true, fromColumn: flagIfOn };
}
