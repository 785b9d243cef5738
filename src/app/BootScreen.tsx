import { Logo } from '@/ui/brand/Logo';
import './BootScreen.css';

/** A pass of loading. Its marker keeps the splash up and the start page's stuck-load guard counting. */
export function BootScreen({ text }: { readonly text: string }) {
  return (
    <div className="app-boot-screen" data-boot="loading" role="status">
      <Logo />
      <p className="muted">{text}</p>
    </div>
  );
}
