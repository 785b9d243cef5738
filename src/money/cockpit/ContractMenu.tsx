/*
 * Offers the coach the steps that fit a contract's present state and shows them in a bottom sheet.
 * A fixed table pairs an action with its wording and a test; at render the entries whose test
 * passes are listed in table order. Choosing a row reports its action through onChoose and changes
 * nothing by itself, so the caller has to close the sheet and open the next step.
 */
import { isRunningContract } from '@/model/money/contracts/contractIndex';
import type { Contract } from '@/model/records/contract';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { ActionHint } from '@/ui/notices/ActionHint';
import { lacksPartner, marksOf } from './contractParts';
import './ContractCard.css';

/**
 * Steps that change nothing but the status. They are part of ContractAction, so a StatusChange
 * fits wherever an action is expected, but not the other way round.
 */
export type StatusChange = 'pause' | 'resume' | 'complete' | 'cancel';
/** After a refund that comes before the end of the package the coach is asked for that again. */
export type ContractAction =
  | StatusChange
  | 'extend'
  | 'replace-pair'
  | 'refund'
  | 'refund-then-complete'
  | 'refund-then-cancel'
  | 'adjust'
  | 'price';

interface MenuItem {
  readonly action: ContractAction;
  readonly label: string;
  readonly icon: IconName;
  readonly hint: string;
  /**
   * Runs again at each render, so it must stay a plain test without side effects. The refundable
   * flag comes from the caller, because it depends on payments and not on the contract alone.
   */
  readonly applies: (contract: Contract, refundable: boolean) => boolean;
}

/**
 * The order here is the order on screen. Adjust, price and the two refund-then steps have no
 * entry; OpenContract opens adjust and price from its own buttons. Rows are keyed by action, so
 * two entries with the same action must not pass for the same contract, or React gets duplicate
 * keys.
 */
const ITEMS: readonly MenuItem[] = [
  {
    action: 'pause',
    label: 'Приостановить',
    icon: 'pause',
    hint: 'Занятия и срок замирают: срок не сгорает, новые тренировки с этого договора не списываются. Возобновить можно в любой момент.',
    // Pause asks for active and resume for paused, so a contract is never offered both.
    applies: ({ status }) => status === 'active',
  },
  {
    action: 'resume',
    label: 'Возобновить',
    icon: 'play',
    hint: 'Договор снова активен: с него опять списываются занятия, срок снова идёт.',
    applies: ({ status }) => status === 'paused',
  },
  {
    action: 'extend',
    label: 'Продлить срок',
    icon: 'calendarPlus',
    hint: 'Сдвигает дату окончания от прежней, а не от сегодня. Запись останется в истории договора.',
    // Without an end date there is nothing to move, and ExtendExpirySheet would render nothing.
    applies: (contract) => isRunningContract(contract) && contract.expiryDate !== null,
  },
  {
    action: 'replace-pair',
    label: 'Заменить участника',
    icon: 'swap',
    hint: 'Прошедшие часы остаются за прежним участником, будущие тренировки переходят к новому. Плательщик, остаток и платежи не меняются.',
    // A known partner can be replaced. The next entry sends the same action under another label
    // when the partner has yet to be named.
    applies: (contract) => isRunningContract(contract) && contract.pairClientId !== undefined,
  },
  {
    action: 'replace-pair',
    label: 'Указать участника',
    icon: 'userPlus',
    hint: 'С кем клиент занимается в паре. Общий час двоих спишется один раз, прошедшие часы пересчитаются. Плательщик и платежи не меняются.',
    applies: lacksPartner,
  },
  {
    action: 'refund',
    label: 'Оформить возврат',
    icon: 'refund',
    hint: 'Вернёт клиенту неиспользованную предоплату: оплачено минус проведённые занятия — по цене разового занятия этой услуги или по цене пакета, как выбрано в регламенте («Возврат при прекращении»). В истории появится отдельная строка «Возврат».',
    applies: (contract, refundable) => isRunningContract(contract) && refundable,
  },
  {
    action: 'complete',
    label: 'Завершить',
    icon: 'check',
    hint: 'Договор уходит в историю и сам не вернётся. Неиспользованные занятия не возвращаются.',
    applies: isRunningContract,
  },
  {
    action: 'cancel',
    label: 'Отменить договор',
    icon: 'close',
    hint: 'Договор перестаёт быть активным, но остаётся в истории вместе с платежами. Деньги не возвращаются — возврат оформляется отдельно.',
    // Passes for whatever status, so the menu is never empty.
    applies: () => true,
  },
];

interface ContractMenuProps {
  readonly open: boolean;
  readonly contract: Contract;
  readonly refundable: boolean;
  readonly onChoose: (action: ContractAction) => void;
  readonly onClose: () => void;
}

export function ContractMenu({ open, contract, refundable, onChoose, onClose }: ContractMenuProps) {
  return (
    <BottomSheet open={open} title={contract.variantName} onClose={onClose}>
      <div data-testid="cockpit-menu">
        {ITEMS.filter(({ applies }) => applies(contract, refundable)).map(({ action, label, icon, hint }) => (
          <div key={action} className="contract-menu__item">
            <ListRow
              className={action === 'cancel' ? 'list-row--danger' : undefined}
              leading={<ProfileRowIcon name={icon} tone={action === 'cancel' ? 'danger' : 'primary'} size={18} />}
              {...marksOf(contract, `contract-action-${action}`)}
              onClick={() => onChoose(action)}
            >
              <RowText title={label} />
            </ListRow>
            <ActionHint text={hint} testId={`hint-contract-${action}`} />
          </div>
        ))}
      </div>
    </BottomSheet>
  );
}
