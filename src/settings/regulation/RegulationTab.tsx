/*
 * Shows the coach's working rules from the store's `regulation` and writes each edit straight
 * back, with no draft in between. Until the regulation counts as configured, the cancellation card
 * holds plain text and a button opens the wizard. Afterwards the same card holds editors and a
 * second card with the optional clauses appears. Wizard and tab share only the store: the wizard
 * saves there, and the tab changes its look when the stored rules pass the check.
 */
import { useState } from 'react';
import { isClauseEnabled } from '@/model/regulation/clauseCodes';
import { toggleClause } from '@/model/regulation/clauseEditing';
import { REGULATION_CLAUSES } from '@/model/regulation/clauses';
import { isRegulationConfigured } from '@/model/regulation/effectivePolicy';
import { formatHoursLimit, lateCancellationRuleLabel } from '@/model/regulation/lateCancellation';
import { ClauseTileGrid } from '@/schedule/rules/ClauseTileGrid';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { SectionTitle } from '@/ui/layout/Page';
import { CancelWindowChoice } from './CancelWindowChoice';
import { renderClauseParams } from './clauseParams';
import { LeaveCard } from './LeaveCard';
import { PolicyCard, PolicyChoice, PolicyRow, PolicyValue } from './PolicyCard';
import { RegulationWizard } from './RegulationWizard';
import './RegulationTab.css';

export function RegulationTab() {
  const regulation = useAppSelector((state) => state.regulation);
  const { updateRegulation } = useAppActions();
  // Purely local: whether the wizard is open says nothing about whether the rules are set.
  const [wizardOpen, setWizardOpen] = useState(false);
  const { enabledClauses, cancellationWindowHours, lateCancellationRule } = regulation;
  // Derived on every render instead of being kept in state, so the read-only and the editable look
  // can't drift from the stored rules.
  const configured = isRegulationConfigured(regulation);
  // Both texts serve the card's summary and the read-only rows, so the two places agree. The
  // rule's label is lowercased in the summary only, where it follows the window after a dot.
  const windowText = formatHoursLimit(cancellationWindowHours);
  const ruleText = lateCancellationRuleLabel(lateCancellationRule);

  // Each editor sends a patch with just the field it changes. Both rows test `configured` for
  // themselves, so a row added here needs the same choice between editor and plain value.
  const cancellation = (
    <PolicyCard icon="calendar" tone="info" title="Отмена" summary={`${windowText} · ${ruleText.toLowerCase()}`}>
      <PolicyRow
        hintTestId="hint-cancellation-window"
        hint="За сколько часов до тренировки клиент может отменить без списания. Позже — по правилу поздней отмены."
      >
        {configured ? (
          <CancelWindowChoice
            variant="editor"
            value={cancellationWindowHours}
            onChange={(hours) => updateRegulation({ cancellationWindowHours: hours })}
          />
        ) : (
          <PolicyValue label="Окно бесплатной отмены" value={windowText} />
        )}
      </PolicyRow>
      <PolicyRow
        hintTestId="hint-late-cancellation"
        hint="Что происходит, если клиент отменил позже окна: занятие списывается автоматически или вы решаете каждый раз сами."
      >
        {configured ? (
          <PolicyChoice
            label="Поздняя отмена"
            value={lateCancellationRule}
            options={[
              { value: 'deduct', label: 'Списывать автоматически', testId: 'late-cancel-rule-deduct' },
              { value: 'trainer_decides', label: 'Решать самому', testId: 'late-cancel-rule-trainer-decides' },
            ]}
            onChange={(rule) => updateRegulation({ lateCancellationRule: rule })}
          />
        ) : (
          <PolicyValue label="Поздняя отмена" value={ruleText} />
        )}
      </PolicyRow>
    </PolicyCard>
  );

  // The wizard is mounted only while open, so each opening starts from its own initial state and
  // not from a choice dropped earlier. `LeaveCard` stays mounted and is told through `shown`
  // whether to appear, which takes both a configured regulation and the enabled leave clause. The
  // summary counts the length of `enabledClauses`, so it relies on that list holding each code
  // once.
  return (
    <>
      <SectionTitle
        lead
        note={
          configured
            ? 'Kestrova сейчас работает по этим правилам.'
            : 'Настройте правила работы — Kestrova будет применять их автоматически.'
        }
        action={
          !configured && (
            <Button size="sm" onClick={() => setWizardOpen(true)}>
              Настроить
            </Button>
          )
        }
      >
        Регламент
      </SectionTitle>
      <div className="policy-cards">
        {cancellation}
        {configured && (
          <PolicyCard
            icon="shield"
            tone="warning"
            title="Дополнительные условия"
            summary={`Включено ${enabledClauses.length} из ${REGULATION_CLAUSES.length}`}
            note="Нажмите на условие, чтобы включить его. Включённые подсвечены — их увидит клиент."
          >
            <ClauseTileGrid
              policy={regulation}
              onToggle={(code, on) => updateRegulation(toggleClause(regulation, code, on))}
              renderParams={(code) => renderClauseParams(code, regulation, updateRegulation)}
            />
          </PolicyCard>
        )}
        <LeaveCard shown={configured && isClauseEnabled(regulation, 'coach_leave_extends_expiry')} />
      </div>
      {wizardOpen && <RegulationWizard onClose={() => setWizardOpen(false)} />}
    </>
  );
}
