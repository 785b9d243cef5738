/*
 * Lists the gym's equipment by group in two columns and unfolds an editable card under the pressed
 * item. A single id in state says which item is open, across both columns, so opening one folds
 * the other. When a card appears, its ref callback scrolls the item into view.
 */
import { Fragment, useState } from 'react';
import { EquipmentInfoCard } from '@/exercises/media/EquipmentInfoCard';
import { EQUIPMENT, EQUIPMENT_GROUPS, type EquipmentId } from '@/model/exercises/tables/equipmentTable';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { BackButton } from '@/ui/dialogs/BackButton';
import { Page, PageHeader, SectionTitle } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import './GymEquipmentPage.css';

/** About as long as each other. What is unfolded in one leaves the other where it is. */
const COLUMNS = [EQUIPMENT_GROUPS.slice(0, 3), EQUIPMENT_GROUPS.slice(3)];

/**
 * Each group picks its items from `EQUIPMENT` by an exact match of the group name, so an item
 * appears only if its group is listed in `EQUIPMENT_GROUPS`.
 */
export function GymEquipmentPage() {
  const { onBack } = useCoachNavigation();
  // Null when all items are folded. Pressing A stores A, pressing B then replaces it, and pressing
  // B again stores null.
  const [unfolded, setUnfolded] = useState<EquipmentId | null>(null);
  return (
    <Page className="gym-equipment" data-testid="gym-equipment">
      <BackButton onClick={() => onBack()} />
      <PageHeader title="Оборудование зала" />
      <p className="small muted">
        Добавьте фото оборудования своего зала — клиент увидит его, нажав на оборудование в упражнении.
      </p>
      <div className="page-columns">
        {COLUMNS.map((groups) => (
          <div key={groups[0]} className="gym-equipment__column">
            {groups.map((group) => (
              <Fragment key={group}>
                <SectionTitle>{group}</SectionTitle>
                <Card variant="flat-list">
                  <ul className="gym-equipment__items">
                    {EQUIPMENT.filter((item) => item.group === group).map(({ id, name }) => (
                      <li key={id}>
                        <ListRow
                          aria-expanded={id === unfolded}
                          data-testid="ex-equipment-row"
                          trailing={<RowChevron open={id === unfolded} />}
                          onClick={() => setUnfolded(id === unfolded ? null : id)}
                        >
                          <RowText title={name} />
                        </ListRow>
                        {id === unfolded && (
                          <div ref={bringIntoView} className="gym-equipment__card">
                            <EquipmentInfoCard equipment={name} editable />
                          </div>
                        )}
                      </li>
                    ))}
                  </ul>
                </Card>
              </Fragment>
            ))}
          </div>
        ))}
      </div>
    </Page>
  );
}

/** Folding the item above may have pulled this one off the screen. */
function bringIntoView(card: HTMLElement | null): void {
  // React calls this with the element when the card is mounted and with null when it goes, hence
  // the optional chaining. Being declared outside the component, it stays the same function, so
  // other renders don't call it again and move the page. The parent is the list item, so the row
  // counts along with its card, and 'nearest' leaves the page still if both are already in view.
  card?.parentElement?.scrollIntoView({ block: 'nearest' });
}
