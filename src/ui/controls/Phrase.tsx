import { Fragment, type ReactNode } from 'react';
import './Phrase.css';

const SEPARATOR = ' · ';
const NUMBER_AND_NOUN = /(\d+(?:,\d+)? \p{L}+(?: × \d+)?)/u;

/** «6 упражнений · 11 кг × 10»: a number stays with what it counts, and a dot where the line breaks is left out. */
export function phrase(text: ReactNode): ReactNode {
  if (typeof text !== 'string') return text;
  const clauses = text.split(SEPARATOR);
  if (clauses.length === 1 && !NUMBER_AND_NOUN.test(text)) return text;
  return clauses.map((clause, place) => (
    <Fragment key={clauses.slice(0, place + 1).join()}>
      {place > 0 && <ClauseDot />}
      {clause.split(NUMBER_AND_NOUN).map((part, index) =>
        index % 2 === 1 ? (
          <span key={index} className="phrase__bond">
            {part}
          </span>
        ) : (
          part
        ),
      )}
    </Fragment>
  ));
}

/** The dot between two clauses. It is painted on a space, because a space at the end of a line takes no room. */
export function ClauseDot() {
  return (
    <>
      <span className="phrase__sign"> ·</span>
      <span className="phrase__dot"> </span>
    </>
  );
}
