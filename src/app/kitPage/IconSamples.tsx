/*
 * Lists the icons of iconSet by name, each in a large and a small size, followed by the logo and
 * the two role pictures. A new entry in the set appears here by itself.
 */
import { isKeyOf } from '@/core/narrow';
import { Logo } from '@/ui/brand/Logo';
import { Card } from '@/ui/controls/Card';
import { Icon } from '@/ui/icons/Icon';
import { iconSet } from '@/ui/icons/iconSet';
import './KitPage.css';

/**
 * Object.keys gives plain strings; the filter narrows them to keys of iconSet, which the lookups
 * below need.
 */
const NAMES = Object.keys(iconSet).filter((name) => isKeyOf(iconSet, name));

export function IconSamples() {
  return (
    <>
      <Card>
        <ul className="kit-icons">
          {NAMES.map((name) => (
            <li key={name} title={iconSet[name].semantic}>
              <span className="row">
                <Icon name={name} size={44} />
                <Icon name={name} size={16} />
              </span>
              <span className="muted">{name}</span>
            </li>
          ))}
        </ul>
      </Card>
      <div className="row">
        <Logo size={96} />
        <img src="/roles/coach.svg" width={96} height={96} alt="Тренер" />
        <img src="/roles/client.svg" width={96} height={96} alt="Клиент" />
      </div>
    </>
  );
}
