/*
 * Holds the wording and sample figures of the payment guide, one ordered list for the coach and
 * one for the client. The guide sheet numbers the steps by their place in the array, uses the step
 * id for keys and test ids, and offers a button where a step's action id has a callback. Nothing
 * here is computed: the sums are finished text and must be kept consistent by hand.
 */
import type { IconName } from '@/ui/icons/iconSet';

/**
 * Keys under which a caller passes its callbacks to the guide sheet. An id without a callback
 * leaves its step without a button.
 */
export type GuideActionId = 'pay' | 'issue' | 'moves';

export interface GuideStep {
  /**
   * Must be unique within its list, as it becomes the React key. 'deduct' occurs in both lists,
   * which works because a sheet shows one list at a time.
   */
  readonly id: string;
  readonly icon: IconName;
  readonly title: string;
  readonly text: string;
  /** A figure before and after the step. */
  readonly demo: {
    readonly label: string;
    readonly from: string;
    readonly delta: string;
    readonly to: string;
    /**
     * Becomes the suffix of the result's CSS class, so a new tone means a new class name.
     */
    readonly tone: 'prepaid' | 'debt' | 'neutral';
  };
  /**
   * The id need not equal the step's, and the label is the button's text.
   */
  readonly action?: { readonly id: GuideActionId; readonly label: string };
}

/**
 * The first two samples form one story: 0 plus 5 000 leaves a prepayment of 5 000, and a block for
 * 22 000 then turns it into a debt of 17 000. Changing one sum means changing the next step's
 * starting figure too.
 */
export const TRAINER_PAYMENT_GUIDE_STEPS: readonly GuideStep[] = [
  {
    id: 'pay',
    icon: 'wallet',
    title: 'Внести оплату',
    text: 'Карточка клиента → «Финансы» → «Внести оплату». Пакет выбирать не нужно: деньги ложатся на счёт клиента.',
    demo: { label: 'Счёт', from: '0 ₽', delta: '+5 000 ₽', to: 'Предоплата 5 000 ₽', tone: 'prepaid' },
    action: { id: 'pay', label: 'Внести оплату' },
  },
  {
    id: 'issue',
    icon: 'package',
    title: 'Новый блок',
    text: '«Новый блок» → готовый пакет или «Свой», цену можно поменять для этого клиента. Цена уходит со счёта, занятия приходят. «Оплачено сейчас» сразу запишет оплату, а чего не хватило — останется долгом.',
    demo: { label: 'Счёт', from: 'Предоплата 5 000 ₽', delta: '−22 000 ₽', to: 'Долг 17 000 ₽', tone: 'debt' },
    action: { id: 'issue', label: 'Новый блок' },
  },
  {
    id: 'deduct',
    icon: 'check',
    title: 'Занятие списывается само',
    text: 'Отметили тренировку «проведена» — ушло одно занятие. В паре — одно на двоих, за полтора часа — полтора. Продаёте занятия по одному — оформите блок из одного занятия: каждое следующее начислится само по той же цене.',
    demo: { label: 'На счёте', from: '10 занятий', delta: '−1', to: '9 занятий', tone: 'neutral' },
  },
  {
    id: 'debt',
    icon: 'warning',
    title: 'Откуда долг',
    text: 'Под суммой на счёте одной фразой сказано, почему она такая. Тренировка без пакета — строка «Без оплаты». В «Движениях по счёту» видна каждая оплата, пакет и тренировка.',
    demo: { label: 'Без оплаты', from: '0', delta: '+1 без пакета', to: '1 занятие', tone: 'debt' },
    action: { id: 'moves', label: 'Движения по счёту' },
  },
  {
    id: 'shop',
    icon: 'package',
    title: 'Клиент покупает сам',
    text: 'Включите у услуги «Видят клиенты» в «Услугах и пакетах», а в карточке клиента — «Магазин» → «Покупает пакеты сам». Когда деньги на счёте подтверждены, вы подтверждаете покупку, и пакет оформляется со счёта.',
    demo: { label: 'Счёт', from: 'Предоплата 25 000 ₽', delta: '−22 000 ₽', to: 'Предоплата 3 000 ₽', tone: 'prepaid' },
  },
  {
    id: 'carry',
    icon: 'repeat',
    title: 'Остаток старого блока',
    text: 'Занятия, оплаченные до приложения, личные или в паре: «Новый блок» → «Свой» с ценой 0. Тренировки, проведённые без оплаты, спишутся с него сразу.',
    demo: { label: 'На счёте', from: '0 занятий', delta: '+4 · 0 ₽', to: '4 занятия', tone: 'neutral' },
  },
];

/**
 * No step here has an action, so a client's guide shows no step buttons, whatever callbacks are
 * passed. The samples must add up as well: 10 sessions less 4 leave 6, and 25 000 less 22 000
 * leaves 3 000.
 */
export const CLIENT_PAYMENT_GUIDE_STEPS: readonly GuideStep[] = [
  {
    id: 'left',
    icon: 'package',
    title: 'Сколько у меня занятий',
    text: 'На главной — «Осталось занятий». Здесь, в «Балансе», — ваш пакет, оплаты и сколько осталось доплатить.',
    demo: { label: 'Осталось', from: '10 из 10', delta: '−4', to: '6 из 10', tone: 'neutral' },
  },
  {
    id: 'paid',
    icon: 'wallet',
    title: 'Я оплатил',
    text: 'Нажмите «Я оплатил» ниже на этом экране, укажите сумму и приложите чек. Тренер подтвердит — и оплата появится на вашем счёте.',
    demo: { label: 'Баланс', from: 'К оплате 12 500 ₽', delta: '+12 500 ₽', to: 'Без долга', tone: 'prepaid' },
  },
  {
    id: 'buy',
    icon: 'package',
    title: 'Купить пакет самому',
    text: 'Если тренер открыл магазин, ниже появится раздел «Купить». Хватает денег на счёте — «Купить», не хватает — «Пополнить». Занятия появятся, когда тренер подтвердит покупку.',
    demo: { label: 'Счёт', from: '25 000 ₽', delta: '−22 000 ₽', to: '3 000 ₽ · +8 занятий', tone: 'prepaid' },
  },
  {
    id: 'deduct',
    icon: 'check',
    title: 'Как списывается',
    text: 'После тренировки списывается одно занятие, в паре — одно на двоих. Поздняя отмена — по регламенту тренера.',
    demo: { label: 'Осталось', from: '6 занятий', delta: '−1', to: '5 занятий', tone: 'neutral' },
  },
];
