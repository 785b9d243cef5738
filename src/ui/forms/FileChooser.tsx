import type { Ref } from 'react';

interface FileChooserProps {
  /** A button opens the chooser with `click()`. */
  readonly ref: Ref<HTMLInputElement>;
  readonly accept: string;
  readonly testId: string;
  readonly onPick: (file: File) => void;
}

/** The device's choice of one file, without a look of its own. */
export function FileChooser({ ref, accept, testId, onPick }: FileChooserProps) {
  return (
    <input
      ref={ref}
      type="file"
      accept={accept}
      hidden
      data-testid={testId}
      onChange={({ currentTarget }) => {
        const file = currentTarget.files?.[0];
        // Or the same file, picked again, would be no change.
        currentTarget.value = '';
        if (file) onPick(file);
      }}
    />
  );
}
