import type { ReactNode } from 'react';
import '@/ui/forms/FormField.css';

interface AppearanceRowProps {
  readonly title: string;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

/** One member of a look: its name and the choices. */
export function AppearanceRow({ title, testId, children }: AppearanceRowProps) {
  return (
    <fieldset className="form-field" data-testid={testId}>
      <legend className="form-field__label">{title}</legend>
      {children}
    </fieldset>
  );
}
