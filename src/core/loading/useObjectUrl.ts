import { useLayoutEffect, useState } from 'react';

/** An address under which the page can show the data; it is released with the data, or with the screen. */
export function useObjectUrl(data: Blob | null | undefined): string | null {
  const [url, setUrl] = useState<string | null>(null);

  // Before the paint: one picture follows another without an empty frame between them.
  useLayoutEffect(() => {
    if (!data) return;
    const made = URL.createObjectURL(data);
    setUrl(made);
    return () => {
      setUrl(null);
      URL.revokeObjectURL(made);
    };
  }, [data]);

  return data ? url : null;
}
