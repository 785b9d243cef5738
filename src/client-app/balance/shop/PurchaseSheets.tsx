/*
 * Holds the two sheets in which a client confirms a purchase, one for a package and one for a
 * program. Both wrap a common sheet that shows the sum, runs the write and closes on success; they
 * differ in what they send and what they change in the bundle afterwards. An error from the buying
 * step passes through the common sheet, which looks for a change made by the coach, and then
 * reaches the write, which shows its text. The state of a sheet lasts for one opening, so the
 * parent has to give a fresh key each time.
 */
import { type ReactNode, useState } from 'react';
import { useBuyer } from '@/client-app/balance/useBuyer';
import { useClientWrite, useTellCoach, type Write } from '@/client-app/data/useClientWrite';
import type { BundleProps } from '@/client-app/shell/places';
import type { AuthSession } from '@/core/auth/authSession';
import { isForbidden } from '@/core/rest/failureKinds';
import { isUniqueViolation } from '@/core/rest/restErrors';
import { formatSessionCount, pickPluralRu } from '@/core/text/plural';
import { formatRubleAmount, roundMoney } from '@/model/money/amounts';
import type { ShopOffer } from '@/model/money/shop/packageOffers';
import type { ProgramOffer } from '@/model/money/shop/programOffers';
import { packagePurchaseNoticeLine, programPurchaseNoticeLine } from '@/model/notices/clientActionNotices';
import type { Money } from '@/model/records/values';
import { putFirst } from '@/model/slices/listEdits';
import { ProgramShopCard } from '@/money/shop/ProgramShopCard';
import { loadCoachPrograms, loadShops } from '@/persistence/client/loadClientBundle';
import {
  changedPrice,
  createPackagePurchase,
  createProgramPurchase,
  isPackageChanged,
} from '@/persistence/client/myPurchases';
import { listClientProgramPurchases } from '@/persistence/coach/moneyCalls';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { refusalText } from '@/ui/forms/refusalText';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import { Callout } from '@/ui/notices/Callout';
import { discountNote } from './discountNote';
import { ShopOfferCard } from './ShopOfferCard';

interface SheetProps {
  readonly open: boolean;
  /**
   * The balance before this purchase. The parent keeps passing the current value, which falls once
   * the purchase is stored.
   */
  readonly money: Money;
  readonly onClose: () => void;
}

const notBoughtText = refusalText(
  'Купить не получилось: на счёте не хватает денег, или прошлая покупка ещё ждёт тренера.',
  'Не удалось купить. Проверьте интернет и попробуйте ещё раз.',
);
/**
 * A forbidden answer gets its own text before the general one is tried, because here it means that
 * the offer is gone, not that money is lacking.
 */
const failureText = (error: unknown) =>
  isForbidden(error) ? 'Купить не получилось: тренер изменил предложение или закрыл покупки.' : notBoughtText(error);

/** One for each opening: all its attempts are one purchase. */
export function PackagePurchaseSheet(props: SheetProps & BundleProps & { readonly offer: ShopOffer }) {
  const { data, updateData, offer, ...sheet } = props;
  // Price and count come from the offer as it was when the sheet opened, which is what he agrees
  // to pay.
  const { name, price, sessionsCount } = offer.variant;
  const discount = discountNote(data);
  const buyer = useBuyer(data);
  const tellCoach = useTellCoach(data.coachUserId);
  // Made once, when the sheet mounts, and kept for its whole life, so a second press after a
  // failure calls the same function and stays the same purchase. What is stored is itself a
  // function: handing it to `useState` without the arrow would make React call it at once, and
  // buy.
  const [purchaseOnce] = useState(() => createPackagePurchase(buyer, offer.variant, data.packagePurchases));

  // The coach is told and the list is changed only after the purchase has gone through; a failure
  // throws past both. The notice takes its name and price from the stored purchase, not from the
  // offer.
  async function buy() {
    const purchase = await purchaseOnce();
    tellCoach(packagePurchaseNoticeLine(purchase.variantName, purchase.price));
    updateData((now) => ({ ...now, packagePurchases: putFirst(now.packagePurchases, [purchase]) }));
  }

  return (
    <PurchaseSheet
      {...sheet}
      data={data}
      updateData={updateData}
      item={{ name, price, word: 'Пакет', icon: 'package' }}
      hero={<ShopOfferCard offer={offer} />}
      note={`Тренер подтвердит покупку — ${formatSessionCount(sessionsCount)} ${pickPluralRu(sessionsCount, 'появится', 'появятся', 'появятся')} у вас и у него. До этого деньги отложены, покупку можно отменить.${discount ? ` ${discount}` : ''}`}
      testIdPrefix="client-shop-buy"
      onBuy={buy}
    />
  );
}

interface ProgramPurchaseSheetProps extends SheetProps, BundleProps {
  readonly offer: ProgramOffer;
  /**
   * Called with the program's name, also when it turns out that he already owned it.
   */
  readonly onBought: (name: string) => void;
}

/**
 * Buys a program, which needs no confirmation from the coach, so the bundle gets the purchase and
 * then the program itself.
 */
export function ProgramPurchaseSheet({ data, updateData, offer, onBought, ...sheet }: ProgramPurchaseSheetProps) {
  const buyer = useBuyer(data);
  const tellCoach = useTellCoach(data.coachUserId);
  const [purchaseOnce] = useState(() => createProgramPurchase(buyer, offer, data.programPurchases));

  // Gives a list because its two ways out differ: a new purchase is one item, while after a
  // duplicate all his program purchases are fetched, so that the bundle learns of the earlier one.
  // In the second case the coach gets no notice, since nothing was bought now.
  async function purchases(session: AuthSession) {
    try {
      const purchase = await purchaseOnce();
      tellCoach(programPurchaseNoticeLine(purchase.programName, purchase.price));
      return [purchase];
    } catch (error) {
      // He has bought it on another device.
      if (isUniqueViolation(error)) return listClientProgramPurchases(buyer.clientId, session);
      throw error;
    }
  }

  // The purchase has to come first, as the program cannot be read before it. The library is then
  // loaded without waiting: the sheet closes at once, and if the load fails the purchase still
  // counts as done and the error just goes to the console.
  async function buy(session: AuthSession) {
    const bought = await purchases(session);
    updateData((now) => ({ ...now, programPurchases: putFirst(now.programPurchases, bought) }));
    onBought(offer.name);
    // Only now does the server let him read the program.
    loadCoachPrograms(session, data.coachUserId).then(
      (library) => updateData((now) => ({ ...now, ...library })),
      (error: unknown) => console.warn('purchased program:', error),
    );
  }

  return (
    <PurchaseSheet
      {...sheet}
      data={data}
      updateData={updateData}
      item={{ ...offer, word: 'Программа', icon: 'dumbbell' }}
      hero={<ProgramShopCard {...offer} />}
      note="Программа появится сразу — в «Тренировках» → «Мои программы». Тренировки по ней проводите сами, когда удобно."
      testIdPrefix="client-program-buy"
      onBuy={buy}
    />
  );
}

interface PurchaseSheetProps extends SheetProps, BundleProps {
  /**
   * The price both fills the sum and is quoted as the old one if the coach has changed it
   * meanwhile.
   */
  readonly item: { readonly name: string; readonly price: Money; readonly word: string; readonly icon: IconName };
  readonly hero: ReactNode;
  readonly note: string;
  readonly testIdPrefix: string;
  /**
   * Has to reject when the purchase fails: if it resolves, the sheet takes that as bought and
   * closes.
   */
  readonly onBuy: Write['send'];
}

/**
 * The frame common to both sheets: the item, the sum, the note and the button, or a notice in
 * place of them all when the offer has changed.
 */
function PurchaseSheet(props: PurchaseSheetProps) {
  const { data, updateData, open, money, item, hero, note, testIdPrefix, onBuy, onClose } = props;
  const write = useClientWrite();
  // The account drops as soon as the purchase is stored, and the sum must not take the price off a second time.
  const [before] = useState(money);
  // Once set, it replaces the whole content together with the buy button, so the outdated offer
  // cannot be bought again from this sheet. Nothing here clears it; the next opening starts with a
  // new component.
  const [changed, setChanged] = useState<string | null>(null);

  // Stands between the write and the purchase to catch a changed offer. It then fetches the shop
  // anew in the background, so that he returns to current prices; if that fails, the notice stays
  // and the old offers remain.
  async function send(session: AuthSession) {
    try {
      await onBuy(session);
    } catch (error) {
      const change = changeText(error, item.price);
      if (change) {
        setChanged(change);
        loadShops(session, data.coachUserId).then(
          (shops) => updateData((now) => ({ ...now, ...shops })),
          (failure: unknown) => console.warn('shop:', failure),
        );
      }
      // Thrown on even when the change has been explained. Swallowed, it would look like a
      // success, and the sheet would close before he could read why nothing was bought.
      throw error;
    }
  }

  async function buy() {
    // A failed write leaves the sheet open with its error, ready for another try.
    if (await write.run({ failureText, send })) onClose();
  }

  // The sum starts from the balance kept at opening. With 5000 and a price of 3000 it shows 2000
  // left; the live balance, already down to 2000 after the purchase, would give −1000 while the
  // sheet closes. The button is also disabled once `open` is false, so a late press cannot buy.
  return (
    <BottomSheet open={open} title={`Купить «${item.name}»`} onClose={onClose}>
      {changed === null ? (
        <div className="stack" data-testid={`${testIdPrefix}-sheet`}>
          {hero}
          <Card variant="section" className="card--muted">
            <SumLine icon="wallet" label="На счёте" value={formatRubleAmount(before)} />
            <SumLine icon={item.icon} label={item.word} value={`−${formatRubleAmount(item.price)}`} />
            <hr />
            <SumLine icon="check" label="Останется" value={formatRubleAmount(roundMoney(before - item.price))} />
          </Card>
          <p className="small muted">{note}</p>
          {write.error && <Callout tone="danger">{write.error}</Callout>}
          <Button size="lg" disabled={write.busy || !open} data-testid={`${testIdPrefix}-confirm`} onClick={buy}>
            Купить за {formatRubleAmount(item.price)}
          </Button>
        </div>
      ) : (
        <div className="stack">
          <Callout tone="danger" testId={`${testIdPrefix}-changed`}>
            {changed}
          </Callout>
          <Button size="lg" data-testid={`${testIdPrefix}-back`} onClick={onClose}>
            Вернуться к покупкам
          </Button>
        </div>
      )}
    </BottomSheet>
  );
}

/** What the coach has changed since the sheet was opened; null for other failures. */
function changeText(error: unknown, shownPrice: Money): string | null {
  // Compared with null rather than tested for truth, so a new price of 0 would still be reported
  // as a change.
  const price = changedPrice(error);
  if (price !== null)
    return `Цена изменилась: теперь ${formatRubleAmount(price)}. Покупка за ${formatRubleAmount(shownPrice)} не оформлена.`;
  return isPackageChanged(error)
    ? 'Тренер изменил пакет: в нём теперь другое число занятий или другой срок. Покупка не оформлена.'
    : null;
}

/**
 * The value comes already formatted, with the minus sign in front of the price added by the
 * caller.
 */
function SumLine({ icon, label, value }: { readonly icon: IconName; readonly label: string; readonly value: string }) {
  return (
    <p className="row">
      <span className="row grow muted">
        <Icon name={icon} size={16} />
        {label}
      </span>
      <b>{value}</b>
    </p>
  );
}
