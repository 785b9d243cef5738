import type { ReactNode } from 'react';
import './FormFooter.css';

/** The buttons that end a form, main one last. They stay under the thumb while the form scrolls, in a dialog or on a page. */
export function FormFooter({ children }: { readonly children: ReactNode }) {
  return <div className="form-footer">{children}</div>;
}
