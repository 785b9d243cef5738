import { Button } from '@/ui/controls/Button';

interface SectionAction {
  readonly label: string;
  readonly testId: string;
  /** Without it the button is left out. */
  readonly onClick: (() => void) | undefined;
}

/** The buttons that end a section: add a record, and see them all. */
export function SectionActions({ add, open }: { readonly add: SectionAction; readonly open: SectionAction }) {
  return (
    <div className="row row--wrap">
      {[add, open].map(
        ({ label, testId, onClick }) =>
          onClick && (
            <Button
              key={testId}
              variant={label === add.label ? 'primary' : 'secondary'}
              size="sm"
              style={{ flexGrow: 1 }}
              data-testid={testId}
              onClick={() => onClick()}
            >
              {label}
            </Button>
          ),
      )}
    </div>
  );
}

/** A section that has no records yet. */
export function SectionEmpty({
  text,
  add,
  testId,
}: {
  readonly text: string;
  readonly add: SectionAction;
  readonly testId?: string;
}) {
  return (
    <div className="row" data-testid={testId}>
      <p className="grow small muted">{text}</p>
      {add.onClick && (
        <Button size="sm" data-testid={add.testId} onClick={() => add.onClick?.()}>
          {add.label}
        </Button>
      )}
    </div>
  );
}
