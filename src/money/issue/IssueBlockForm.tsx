/*
 * Collects the terms of a new block of sessions for one client and hands them to the caller on
 * submit. A single draft object holds the input; each render turns it into a quote with terms,
 * prices, errors and permission to submit, and the field groups show both. Edits flow back as
 * partial drafts that are merged into the whole. Until a quote exists, only the payer note and the
 * package tiles can appear, and submitting is disabled.
 */
import { useState } from 'react';
import { useToday } from '@/core/dates/useClock';
import { selectableClients } from '@/model/clients/clientChoice';
import { formatRubles } from '@/model/money/amounts';
import {
  CUSTOM_BLOCK_ID,
  CUSTOM_BLOCK_TYPES,
  EMPTY_ISSUE_DRAFT,
  type IssueBooks,
  type IssueDraft,
  type IssueQuote,
  issuePackageGroups,
  issueQuote,
  withIssueChoice,
} from '@/model/money/contracts/issueDraft';
import type { ContractTerms, IssuePayment } from '@/model/money/contracts/newContract';
import type { Client } from '@/model/records/client';
import { byId } from '@/model/slices/sliceIndex';
import { PaymentMethodSelect } from '@/money/payments/PaymentMethodSelect';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { Checkbox } from '@/ui/forms/Checkbox';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { NumberField } from '@/ui/forms/NumberField';
import { Select } from '@/ui/forms/Select';
import { Callout } from '@/ui/notices/Callout';
import { scrollBehavior } from '@/ui/styles/motion';
import { IssuePreview } from './IssuePreview';
import { PackageTiles } from './PackageTiles';

interface IssueBlockFormProps {
  readonly clientId: string;
  readonly books: IssueBooks;
  /**
   * Receives the terms and payment from the quote, not the raw field texts; the two flags come
   * straight from the draft.
   */
  readonly onSubmit: (
    terms: ContractTerms,
    useDiscount: boolean,
    payment: IssuePayment | null,
    usePairBonus: boolean,
  ) => void;
  readonly onCancel: () => void;
}

/**
 * Shared by the field groups: draft is what was entered, quote is what it amounts to, and onChange
 * takes only the fields that changed.
 */
interface PartProps {
  readonly draft: IssueDraft;
  readonly quote: IssueQuote;
  readonly onChange: (fields: Partial<IssueDraft>) => void;
}

export function IssueBlockForm({ clientId, books, onSubmit, onCancel }: IssueBlockFormProps) {
  const [draft, setDraft] = useState(EMPTY_ISSUE_DRAFT);
  // Derived anew on each render and kept out of state, so terms and errors do not lag behind the
  // draft.
  const quote = issueQuote(draft, clientId, books, useToday());
  // Fields are merged over the draft of this render, so a change that touches two fields must send
  // them in one call; a second call in the same event would start from the old draft and undo the
  // first.
  const part = quote && { draft, quote, onChange: (fields: Partial<IssueDraft>) => setDraft({ ...draft, ...fields }) };

  return (
    <Form
      testId="issue-block-form"
      submitLabel="Записать блок"
      submitTestId="issue-contract-btn"
      submitDisabled={!quote?.canSubmit}
      onSubmit={() => quote && onSubmit(quote.terms, draft.useDiscount, quote.payment, draft.usePairBonus)}
      onCancel={onCancel}
    >
      <PayerNote clientId={clientId} clients={books.clients} />
      <PackageTiles
        groups={issuePackageGroups(books, clientId)}
        choice={draft.choice}
        onChoose={(variant) => setDraft(withIssueChoice(draft, variant))}
      />
      {part && (
        <>
          {quote.isDuplicate && (
            <div key={draft.choice} ref={glideIntoView}>
              <p className="error-text">⚠ Такой блок у клиента уже есть.</p>
              <Checkbox
                checked={draft.duplicateConfirmed}
                testId="confirm-duplicate"
                onChange={(duplicateConfirmed) => part.onChange({ duplicateConfirmed })}
              >
                Записать ещё один такой блок
              </Checkbox>
            </div>
          )}
          <TermsFields {...part} />
          {quote.terms.sessionType === 'pair' && (
            <PartnerField {...part} candidates={selectableClients(books.clients).filter(({ id }) => id !== clientId)} />
          )}
          <IssuePreview {...part} clientId={clientId} clients={books.clients} />
          <PaidNowFields {...part} />
        </>
      )}
    </Form>
  );
}

/** Whoever has a payer may still buy for himself, and the coach must see that this is what he does. */
function PayerNote({ clientId, clients }: { readonly clientId: string; readonly clients: readonly Client[] }) {
  const client = byId(clients).get(clientId);
  // Falsy when the client is unknown, has no payer id, or the id matches nobody; in each case the
  // note is left out.
  const payer = client?.payerClientId && byId(clients).get(client.payerClientId);
  if (!payer) return null;
  return (
    <Callout testId="issue-payer-note">
      Встанет на счёт: <b>{client.name}</b>. {payer.name} за этот блок не платит.
    </Callout>
  );
}

/**
 * Two prices meet here: the input shows draft.price, while the note under it works from the quoted
 * list price. A sessions value of null or undefined shows as an empty field. Switching the type of
 * a custom block clears the partner in the same call, so someone chosen for a pair is not carried
 * into another type.
 */
function TermsFields({ draft, quote: { terms, price, errors }, onChange }: PartProps) {
  return (
    <>
      <div ref={glideIntoView} className="form-row">
        <NumberField
          kind="count"
          label="Занятий"
          testId="issue-sessions-input"
          error={errors.sessions}
          value={draft.sessions ?? ''}
          onChange={(sessions) => onChange({ sessions })}
        />
        <NumberField
          kind="amount"
          decimals={0}
          label="Цена блока, ₽"
          placeholder="0"
          testId="issue-price-input"
          error={errors.price}
          value={draft.price}
          onChange={(text) => onChange({ price: text })}
        />
      </div>
      <p className="small muted" data-testid="issue-price-note">
        {priceNote(price.list, terms.sessions)}
      </p>
      {draft.choice === CUSTOM_BLOCK_ID && (
        <fieldset className="form-field">
          <legend className="form-field__label">Тренировки</legend>
          <div className="form-row">
            {CUSTOM_BLOCK_TYPES.map(({ type, label }) => (
              <ToggleOption
                key={type}
                size="sm"
                selected={draft.customType === type}
                data-testid={`issue-custom-type-${type}`}
                onClick={() => onChange({ customType: type, partnerId: '' })}
              >
                {label}
              </ToggleOption>
            ))}
          </div>
        </fieldset>
      )}
      <NumberField
        kind="count"
        label="Срок, дней"
        helperText="Пусто — без срока"
        testId="issue-expiry-input"
        error={errors.term}
        value={draft.term}
        onChange={(term) => onChange({ term })}
      />
    </>
  );
}

/** Under a long price list what a tile brings would appear out of sight, and the tap would seem to have done nothing. */
function glideIntoView(element: HTMLElement | null): void {
  // React calls this ref with the element on mount and with null on unmount, hence the optional
  // chaining. The function is the same on each render, so typing does not scroll again; only a new
  // element does, which is why the duplicate warning is keyed by the choice.
  element?.scrollIntoView({ block: 'center', behavior: scrollBehavior() });
}

function priceNote(price: number, sessions: number): string {
  if (price === 0) return 'Цена 0 — занятия оплачены раньше, до приложения: долга не будет.';
  // 22 000 for 8 sessions gives 2 750 each. With 0 sessions this part is dropped instead of
  // dividing by zero.
  const perSession = sessions > 0 ? `${formatRubles(price / sessions)} за занятие. ` : '';
  return `${perSession}Цена — только для этого клиента, каталог не меняется.`;
}

/**
 * The caller has already taken the block's own client out of candidates. An empty list disables
 * the select and the helper text asks to add a client first; otherwise the text depends on whether
 * a partner is chosen.
 */
function PartnerField({ draft, onChange, candidates }: PartProps & { readonly candidates: readonly Client[] }) {
  const help = draft.partnerId
    ? 'Платит и видит платежи клиент, на которого оформляется блок.'
    : 'Парный блок оформляется на двоих: выберите, кто занимается в паре.';
  return (
    <FormField
      label="Второй участник"
      helperText={
        candidates.length > 0 ? help : 'Второго участника нет среди клиентов — сначала добавьте его в «Клиенты».'
      }
    >
      <Select
        fullWidth
        disabled={candidates.length === 0}
        data-testid="issue-pair-client-select"
        value={draft.partnerId}
        onChange={({ target }) => onChange({ partnerId: target.value })}
      >
        <option value="">— выберите клиента —</option>
        {candidates.map(({ id, name }) => (
          <option key={id} value={id}>
            {name}
          </option>
        ))}
      </Select>
    </FormField>
  );
}

/**
 * Until an amount is entered, the field follows quote.toPay. Only null or undefined falls back to
 * it, so a cleared field stays empty instead of jumping back to the suggested sum.
 */
function PaidNowFields({ draft, quote, onChange }: PartProps) {
  // A final price of 22 000 with 17 000 to pay means 5 000 was covered earlier. A difference below
  // 1 is not mentioned.
  const paidEarlier = quote.price.final - quote.toPay;
  return (
    <>
      <SwitchRow
        title="Оплачено сейчас"
        note={paidEarlier >= 1 && `Без внесённых раньше ${formatRubles(paidEarlier)}`}
        on={draft.paidNow}
        data-testid="issue-paid-now"
        onChange={(paidNow) => onChange({ paidNow })}
      />
      {draft.paidNow && (
        <div className="form-row">
          <NumberField
            kind="amount"
            label="Сумма, ₽"
            testId="issue-paid-amount"
            error={quote.errors.paid}
            value={draft.paidAmount ?? String(quote.toPay)}
            onChange={(paidAmount) => onChange({ paidAmount })}
          />
          <FormField label="Способ">
            <PaymentMethodSelect
              value={draft.method}
              testId="issue-paid-method"
              onChange={(method) => onChange({ method })}
            />
          </FormField>
        </div>
      )}
    </>
  );
}
