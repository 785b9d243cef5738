/*
 * Lists the active package variants with a switch for each, and writes the ones switched off to
 * the regulation. The parent passes in the excluded ids, and a press sends a new list through
 * `updateRegulation`, so no choice is kept here. Without a variant to list, nothing is rendered.
 */
import { formatRubleAmount } from '@/model/money/amounts';
import { toggleInList } from '@/model/regulation/clauseEditing';
import { byId } from '@/model/slices/sliceIndex';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Chip } from '@/ui/controls/Chip';
import { ListRow, RowText } from '@/ui/controls/ListRow';

/** Which packages earn the pair bonus and get cheaper by it. A pair package never does, and is not listed. */
export function PairBonusExclusions({ excludedIds }: { readonly excludedIds: readonly string[] }) {
  // Indexed by id, because each variant looks up its service twice: for the session type in the
  // filter and for the name in its row.
  const services = byId(useAppSelector((state) => state.services));
  // A variant whose service is not found stays in the list, as its type is then `undefined` and
  // not `pair`. Its row shows an empty service name.
  const variants = useAppSelector((state) => state.serviceVariants).filter(
    ({ status, serviceId }) => status === 'active' && services.get(serviceId)?.sessionType !== 'pair',
  );
  const { updateRegulation } = useAppActions();
  if (variants.length === 0) return null;

  return (
    <div data-testid="pair-bonus-exclusions">
      <p className="form-field__label">На какие блоки действует</p>
      {variants.map(({ id, name, price, serviceId }) => {
        // The regulation stores the exceptions, so a new variant takes part until it is switched
        // off. The same flag tells `toggleInList` the direction: a variant that applies now is
        // added to the excluded ids, one that does not is taken out.
        const applies = !excludedIds.includes(id);
        return (
          <ListRow
            key={id}
            aria-pressed={applies}
            data-testid={`pair-bonus-variant-${id}`}
            trailing={
              <Chip size="sm" active={applies}>
                {applies ? 'Действует' : 'Без бонуса'}
              </Chip>
            }
            onClick={() => updateRegulation({ pairBonusExcludedVariantIds: toggleInList(excludedIds, id, applies) })}
          >
            <RowText title={name} note={`${formatRubleAmount(price)} · ${services.get(serviceId)?.name ?? ''}`} />
          </ListRow>
        );
      })}
      <p className="small muted">
        Блок без бонуса: тренировки по нему бонус не приносят, и бонус не уменьшает его цену. Причину видно в заявке
        «вдвоём».
      </p>
    </div>
  );
}
