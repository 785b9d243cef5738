import './Logo.css';

/** The product's mark: a K whose upper arm is a kestrel's raised wing. The files in `public/` carry the same drawing. */
export function Logo({ size = 56 }: { readonly size?: number | undefined }) {
  return (
    <svg className="brand-mark" width={size} height={size} viewBox="0 0 64 64" fill="currentColor" aria-hidden="true">
      <path d="M19.5 15H27l-5.5 34H14z" />
      <path d="M26.5 32C31 22 40 16 53 14c-1.2 3.8-3.8 6.6-7.8 8.4l3.3.2c-2 3.1-5 5.1-9 6l2.7.9C38 32.7 32.8 33.5 26.5 32z" />
      <path d="m26.3 34.7 8.7.7L45 49h-9.5z" opacity="0.72" />
    </svg>
  );
}
