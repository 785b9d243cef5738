import type { AttentionPriority } from '@/model/attention/signal';
import './PriorityMark.css';

const PRIORITY_WORDS = { critical: 'Срочно', high: 'Важно', medium: 'Стоит посмотреть', low: 'Не срочно' };

/** Also brings the colour `--priority` to whatever carries `data-priority`. */
export function PriorityMark({ priority }: { readonly priority: AttentionPriority }) {
  return <span className="priority-mark" role="img" aria-label={PRIORITY_WORDS[priority]} data-priority={priority} />;
}
