import 'react';

// Lets a `style` hand a value to the stylesheet without an assertion.
declare module 'react' {
  interface CSSProperties {
    [name: `--${string}`]: string | number | undefined;
  }
}
