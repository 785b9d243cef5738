/** The small ways in which the money screens set a figure. */
import { Fragment, type ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import { ClauseDot, phrase } from '@/ui/controls/Phrase';
import './Figures.css';

/** Good is paid or rising, bad is owed or falling. */
type FigureTone = 'good' | 'bad' | 'neutral';

interface FigureProps {
  readonly tone?: FigureTone | undefined;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

interface LabelledProps extends FigureProps {
  readonly label: ReactNode;
}

/** An amount that never breaks in two. */
export function Amount({ tone, testId, children }: FigureProps) {
  return (
    <b className={classNames('money-amount', tone && `money-tone--${tone}`)} data-testid={testId}>
      {children}
    </b>
  );
}

/** The one figure that a card is about. */
export function BigFigure({ tone, testId, children }: FigureProps) {
  return (
    <p className={classNames('money-big', tone && `money-tone--${tone}`)} data-testid={testId}>
      {children}
    </p>
  );
}

/** How a figure has moved: «↑ 12 %». */
export function Change({ tone = 'neutral', testId, children }: FigureProps) {
  return (
    <span className={`money-change money-tone--${tone}`} data-testid={testId}>
      {children}
    </span>
  );
}

/** A line of a bill: its name at the left, its amount at the right. */
export function AmountLine({ label, tone, testId, children }: LabelledProps) {
  return (
    <p className="money-line" data-testid={testId}>
      <span>{label}</span> <Amount tone={tone}>{children}</Amount>
    </p>
  );
}

/** A quiet box inside a card or a form that holds a few figures together. */
export function Well({ testId, children }: Omit<FigureProps, 'tone'>) {
  return (
    <div className="money-well" data-testid={testId}>
      {children}
    </div>
  );
}

/** «Пакет · проведено 7 из 24»: a line breaks between its clauses before it breaks inside one. */
export function Clauses({ text }: { readonly text: string }) {
  const clauses = text.split(' · ');
  return clauses.map((clause, place) => (
    <Fragment key={clauses.slice(0, place + 1).join()}>
      {place > 0 && <ClauseDot />}
      <span className="money-clause">{phrase(clause)}</span>
    </Fragment>
  ));
}

/** Named figures in two columns. */
export function FactGrid({ large, testId, children }: Omit<FigureProps, 'tone'> & { readonly large?: boolean }) {
  return (
    <dl className={classNames('money-facts', large && 'money-facts--large')} data-testid={testId}>
      {children}
    </dl>
  );
}

export function Fact({ label, tone, testId, contractId, children }: LabelledProps & { readonly contractId?: string }) {
  return (
    <div>
      <dt>{label}</dt>
      <dd className={tone && `money-tone--${tone}`} data-testid={testId} data-contract-id={contractId}>
        {children}
      </dd>
    </div>
  );
}
