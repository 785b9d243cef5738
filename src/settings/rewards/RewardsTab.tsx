/*
 * Lists the reward rules by kind and runs two dialogs over them, one for editing or adding and one
 * for confirming a removal. Each `RulesCard` reads the store itself and reports only the rule that
 * was clicked, or null for a new one; the tab adds the section and opens the editor. A removal
 * passes from the editor to the confirmation and only then to the store. The switch for client
 * points hides none of this: rules can be edited while it is off.
 */
import { countWithPlural } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import type { RewardRule, RewardRuleKind } from '@/model/records/reward';
import { FRIEND_REWARD_MIN_PAID } from '@/model/rewards/friendRewards';
import { rewardRuleText } from '@/model/rewards/rewardRuleForm';
import { rewardRulesOfKind } from '@/model/rewards/rewardRules';
import { PairBonusSettingsCard } from '@/money/bonus/PairBonusSettingsCard';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Modal } from '@/ui/dialogs/Modal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { Icon } from '@/ui/icons/Icon';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { RewardRuleEditor } from './RewardRuleEditor';

interface RewardSection {
  readonly kind: RewardRuleKind;
  readonly title: string;
  readonly badge: string;
  readonly addLabel: string;
  /**
   * Caps adding, not display. With a limit of 3 the add button shows at 2 rules and is gone at 3,
   * while the rules already stored are all listed.
   */
  readonly limit: number;
}

/**
 * The order here is the order on screen. A kind may appear only once, as it serves as the React
 * key and as part of the test ids.
 */
const REWARD_SECTIONS: readonly RewardSection[] = [
  { kind: 'points', title: 'За накопленные часы', badge: 'часы тратятся', addLabel: 'Добавить награду', limit: 3 },
  { kind: 'month_place', title: 'Лучшие трое месяца', badge: '1-го числа', addLabel: 'Добавить место', limit: 3 },
  { kind: 'year_place', title: 'Лучшие трое года', badge: '1 января', addLabel: 'Добавить место', limit: 3 },
  { kind: 'friend', title: 'За друга', badge: 'одна награда', addLabel: 'Добавить награду', limit: 1 },
];

export function RewardsTab() {
  const { setRewardsEnabled, removeRewardRule } = useAppActions();
  // An unset flag counts as off, here and in `RulesCard`.
  const enabled = useAppSelector((state) => state.regulation.rewardsEnabled === true);
  // The section travels with the rule because a new rule is null and could not tell its kind or
  // the dialog's title.
  const editor = useRecordSheet<{ section: RewardSection; rule: RewardRule | null }>();
  // Holds just the rule's id, which is all the removal needs.
  const removal = useRecordSheet<string>();
  // The record decides whether the dialog is rendered and what it contains; `editor.open` is
  // handed over separately to say whether it is open.
  const edited = editor.record;

  return (
    <div className="page-columns" data-testid="settings-rewards">
      <div className="stack">
        <Card variant="flat-list">
          <SwitchRow
            title="Баллы в приложении клиентов"
            note="Час тренировки — 1 балл. Клиент видит свои часы и награды"
            leading={<ProfileRowIcon name="trophy" tone="warning" />}
            on={enabled}
            data-testid="rewards-enabled-row"
            switchTestId="rewards-enabled-toggle"
            onChange={setRewardsEnabled}
          />
        </Card>
        <PairBonusSettingsCard />
      </div>
      <div className="stack">
        {REWARD_SECTIONS.map((section) => (
          <RulesCard key={section.kind} section={section} onEdit={(rule) => editor.show({ section, rule })} />
        ))}
        <p className="small muted">
          Скидка и подарочная тренировка ложатся в следующий блок клиента. Скидки не складываются: на блок идёт самая
          большая, остальные ждут следующего блока. Награду выдаёте вы — приложение только подсказывает.
        </p>
      </div>

      {edited && (
        <Modal open={editor.open} title={edited.rule ? 'Награда' : edited.section.addLabel} onClose={editor.close}>
          <RewardRuleEditor
            key={editor.key}
            kind={edited.section.kind}
            rule={edited.rule}
            onSaved={editor.close}
            onRemove={(id) => {
              // The editor is closed before the confirmation opens, so the two dialogs are not
              // asked to be open together. The id comes as an argument and does not depend on the
              // editor's record. Cancelling the confirmation keeps the rule and does not bring the
              // editor back.
              editor.close();
              removal.show(id);
            }}
          />
        </Modal>
      )}
      <ConfirmModal
        open={removal.open}
        title="Удалить награду"
        message="Клиенты перестанут её копить. Уже выданные награды останутся в силе."
        variant="danger"
        onCancel={removal.close}
        onConfirm={() => {
          // The record is empty when nothing has been picked, so the id is checked before the
          // store is touched. Closing follows in either case.
          if (removal.record) removeRewardRule(removal.record);
          removal.close();
        }}
      />
    </div>
  );
}

function RulesCard({
  section,
  onEdit,
}: {
  readonly section: RewardSection;
  /**
   * Null asks for a new rule in this section.
   */
  readonly onEdit: (rule: RewardRule | null) => void;
}) {
  const { kind, title, badge, addLabel, limit } = section;
  const rules = rewardRulesOfKind(
    useAppSelector((state) => state.rewardRules),
    kind,
  );
  const grants = useAppSelector((state) => state.rewardGrants);
  // The hook has to stay on the left of `&&`. On the right it would be skipped whenever the
  // section has no rules, and React needs the same hooks in the same order on every render.
  const givesNothing = useAppSelector((state) => state.regulation.rewardsEnabled !== true) && rules.length > 0;
  // The warning needs rewards off and at least one rule. A friend section without rules therefore
  // shows the invitation note even while rewards are off; with one rule and rewards off it shows
  // the warning instead, never both.
  return (
    <Card variant="section" data-testid={`rewards-section-${kind}`}>
      <div className="row">
        <h2 className="grow card-title">{title}</h2>
        <Badge size="sm" variant={kind === 'points' ? 'neutral' : 'info'}>
          {badge}
        </Badge>
      </div>
      {rules.length > 0 && (
        <div>
          {rules.map((rule) => {
            // Grants are matched by rule id. With none the note is false and no count appears; 2
            // grants take the form «раза», 5 take «раз».
            const given = grants.filter(({ ruleId }) => ruleId === rule.id).length;
            return (
              <ListRow
                key={rule.id}
                trailing={<RowChevron />}
                data-testid={`reward-rule-${rule.id}`}
                onClick={() => onEdit(rule)}
              >
                <RowText
                  title={rewardRuleText(rule)}
                  note={given > 0 && `Выдали ${countWithPlural(given, 'раз', 'раза', 'раз')}`}
                />
              </ListRow>
            );
          })}
        </div>
      )}
      {givesNothing && <p className="small muted">Наград не будет, пока «Баллы в приложении клиентов» выключены.</p>}
      {kind === 'friend' && !givesNothing && (
        <p className="small muted" data-testid="rewards-friend-note">
          Клиенты увидят «Пригласить друга». Друга принимаете вы; награда — когда он оплатит первый блок больше чем на{' '}
          {formatRubleAmount(FRIEND_REWARD_MIN_PAID)}.
        </p>
      )}
      {rules.length < limit && (
        <Button variant="secondary" size="sm" data-testid={`rewards-add-${kind}`} onClick={() => onEdit(null)}>
          <Icon name="plus" size={16} />
          {addLabel}
        </Button>
      )}
    </Card>
  );
}
