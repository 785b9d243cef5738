// A clickable picture of an idea. It reads no data and shares nothing with the application.

const AS_PLANNED = { weight: '80', button: 'Выполнить 80 кг × 10' };
/**
 * Spread into `high` and `edit`, while the other three states take the planned pair. The facts
 * repeat these button words by hand, so a change here needs the same change there.
 */
const AS_ADVISED = { weight: '82.5', button: 'Принять 82.5 кг × 10' };

// A fact is its label, its value, and the colour of the value.
const STATES = {
  current: {
    ...AS_PLANNED,
    label: 'Current Set',
    colour: 'neutral',
    timer: '12:34',
    set: 2,
    title: 'Базовый экран — до записи первого подхода',
    text: 'Подход 2 ещё не начат. Крупные числа 80 кг × 10 взяты из последнего веса в истории и целевых повторений программы. Рекомендация не запрашивается: в тренировке ещё нет записанного подхода.',
    facts: [
      ['Источник чисел', 'история и программа', 'neutral'],
      ['Рекомендация', 'нет', 'neutral'],
      ['Главная кнопка', 'Выполнить 80 кг × 10', 'blue'],
      ['Расхождение с кодом', 'нет', 'green'],
    ],
  },
  high: {
    ...AS_ADVISED,
    label: 'High Confidence',
    colour: 'green',
    timer: '2/4',
    set: 2,
    title: 'Auto Prescription активна — числа обновлены',
    text: 'Подход 1 записан: 80 кг × 10, легко. Уверенность рекомендации не ниже порога, поэтому крупные числа меняются с 80 на 82.5, а кнопка предлагает их принять.',
    facts: [
      ['Решение', 'increaseWeight', 'green'],
      ['Предложенный вес', '82.5 кг', 'green'],
      ['Уверенность', '0.82 ≥ 0.5', 'green'],
      ['Главная кнопка', 'Принять 82.5 кг × 10', 'blue'],
    ],
    gap: 'предложенный вес нужно брать сначала из рекомендации, а без неё — из подсказки перед тренировкой.',
  },
  low: {
    ...AS_PLANNED,
    label: 'Low Confidence',
    colour: 'amber',
    timer: '12:34',
    set: 2,
    title: 'Рекомендация есть, числа не меняются',
    text: 'Подход 1 записан, но истории прошлых тренировок нет, и уверенность ниже порога. Числа остаются прежними: подсказка сообщает, но не диктует.',
    facts: [
      ['Уверенность', '0.38 < 0.5', 'amber'],
      ['История', 'нет', 'neutral'],
      ['Числа', '80 кг × 10, без изменений', 'neutral'],
    ],
  },
  first: {
    ...AS_PLANNED,
    label: 'First Set',
    colour: 'neutral',
    timer: '12:34',
    set: 1,
    title: 'Первый подход — рекомендация недоступна',
    text: 'Подход 1 из 4. Пока ни один подход не записан, рекомендации не из чего строиться. Числа взяты из прошлой тренировки и программы; показаны план и прошлый результат.',
    facts: [
      ['Записано подходов', '0', 'neutral'],
      ['Рекомендация', 'нет', 'neutral'],
      ['Источник чисел', 'прошлая тренировка и программа', 'blue'],
    ],
  },
  edit: {
    ...AS_ADVISED,
    label: 'Edit Mode',
    colour: 'blue',
    timer: '2/4',
    set: 2,
    title: 'Тренер вносит фактические данные',
    text: 'Вес или повторения вышли другими, и тренер нажал «Изменить». Поверх экрана открыта форма; после сохранения следующая рекомендация строится по тому, что было сделано на самом деле.',
    facts: [
      ['Открывается', 'кнопкой «Изменить»', 'blue'],
      ['Следующая рекомендация', 'по записанному подходу', 'green'],
    ],
  },
};

/**
 * Gives null for an unknown id, so `show` throws if the page lacks one of the ids it names.
 */
const byId = (id) => document.getElementById(id);
/**
 * Sets properties, not attributes: hence `className` and `textContent`, and a function for
 * `onclick`.
 */
const element = (tag, properties) => Object.assign(document.createElement(tag), properties);

/**
 * The key does three jobs: it picks the state, it is the id of the tab, and it is a word in the
 * `data-in` lists.
 */
function show(key) {
  const { label, colour, timer, set, weight, button, title, text, facts, gap = '' } = STATES[key];
  for (const tab of byId('tabs').children) tab.setAttribute('aria-selected', tab.id === key);
  // `data-in` holds state keys parted by spaces: a part with "high edit" shows in those two states
  // and hides in the other three.
  for (const part of document.querySelectorAll('[data-in]')) part.hidden = !part.dataset.in.split(' ').includes(key);
  // The keys here are element ids, so renaming one means renaming it in the markup too.
  const texts = { timer, set, weight, primary: button, badge: label, title, text, 'gap-text': gap };
  for (const [id, value] of Object.entries(texts)) byId(id).textContent = value;
  byId('phone').setAttribute('aria-labelledby', key);
  // Under the open form the screen takes neither clicks nor focus. Any other state gives them
  // back.
  byId('screen').inert = key === 'edit';
  // Replaces the whole class list, so the colour of the last state doesn't linger.
  byId('badge').className = `chip ${colour}`;
  byId('gap').hidden = !gap;
  // Each fact becomes a `dt` and a `dd` side by side, so four facts give eight children, and those
  // of the last state go.
  byId('facts').replaceChildren(
    ...facts.flatMap(([name, value, emphasis]) => [
      element('dt', { textContent: name }),
      element('dd', { textContent: value, className: emphasis }),
    ]),
  );
}

// The tabs stand in the order in which `STATES` lists its keys.
for (const [key, { label }] of Object.entries(STATES)) {
  byId('tabs').append(element('button', { id: key, role: 'tab', textContent: label, onclick: () => show(key) }));
}
// Works like a radio group: a click presses one outcome and releases the others, and a second
// click on it leaves it pressed. Changing the state doesn't reset it.
for (const outcome of byId('outcomes').children) {
  outcome.addEventListener('click', () => {
    for (const other of byId('outcomes').children) other.setAttribute('aria-pressed', other === outcome);
  });
}
// Comes after the loop above, since `show` can only mark tabs that already exist.
show('current');
