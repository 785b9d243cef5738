import { describe, expect, it } from 'vitest';
import { EMPTY_READING, readFailureReason } from './analysisReading';
import { mergeServerReading } from './mergeServerReading';
import { parseAnalysisLines } from './parseAnalysisLines';
import { linesFromPdfPages, segmentLinesFromPdfPages } from './pdfLines';

/** Lines are parted by «|». */
const read = (sheet: string) => parseAnalysisLines(sheet.split('|'));

describe('an analyser’s sheet', () => {
  it('is empty without text', () => expect(read(' | ')).toEqual(EMPTY_READING));

  it.each([
    ['Body Fat Mass 14.2 kg|PBF 21.5 %', { fatPercent: 21.5 }],
    ['Процент жира (%)|21,46', { fatPercent: 21.5 }],
    ['Вес 80 кг|Вода 36,8 л', { weightKg: 80, waterPercent: 46 }],
    ['Вода 36,8 л', {}],
    ['Weight 55 70 85 100 115 130|72.4 kg', { weightKg: 72.4 }],
    ['01.02.24 01.04.24 01.03.24|Weight (kg) 70.0 71.2 72.5', { weightKg: 71.2 }],
    ['01.02.24 01.03.24|Weight 70.0 71.2 72.5|Weight 69 kg', { weightKg: 69 }],
    ['Идеальный вес 60 кг|Weight Control 23.2 kg', {}],
    ['Вес 7 кг|Вес 70 кг', { weightKg: 70 }],
    ['Висцеральный жир|Уровень: 7', { visceralFatLevel: 7 }],
    ['Visceral Fat Area 28.4 cm2', {}],
    ['Площадь висцерального жира 28,4 см2|Уровень 3', { visceralFatLevel: 3 }],
    ['Площадь висцерального жира 28,4 см2', {}],
    ['Рекомендованный приём калорий 2100|Основной обмен 1500 ккал', { bmrKcal: 1500 }],
    ['Fat Mass Trunk 35 % BMI 22.1', { bmi: 22.1 }],
    ['Intracellular Water 21.2|Total Body Water 34.2|Weight 65', { weightKg: 65, waterPercent: 52.6 }],
    ['Внутриклеточная вода 21,2|Общее количество воды 34,2|Вес 65', { weightKg: 65, waterPercent: 52.6 }],
    ['Muscle-Fat Analysis|72.4 kg|SMM 31.5', { muscleMassKg: 31.5 }],
    ['Тощая масса тела 48,1|Масса тела без жира 48,1|Целевой вес 60,0 Вес 68,4', { weightKg: 68.4 }],
    ['Мышечная масса тела 31,2 кг|Масса тела 68,4 кг', { weightKg: 68.4, muscleMassKg: 31.2 }],
    ['Вес 50,0 - 65,0 68,4 -0,6|Процент жира (18,0–28,0 %) 29,6', { weightKg: 68.4, fatPercent: 29.6 }],
    ['Висцеральный жир <10 7', { visceralFatLevel: 7 }],
    ['01.02.24 01.03.24|Weight 70.0 71.2 -0.6|BMI 24.2 -0.3', { weightKg: 71.2, bmi: 24.2 }],
    [
      'Показатель 03.01.2026 03.02.2026 Изменение|Вес, кг 70,1 68,4 −1,7|Мышечная масса, кг 25,2 25,7 +0,5',
      { weightKg: 68.4, muscleMassKg: 25.7 },
    ],
    [
      '03.01.2026 03.02.2026 Изменение Норма|Вес 70,1 68,4 −1,7 50,0–65,0|Висцеральный жир 7 7 0',
      { weightKg: 68.4, visceralFatLevel: 7 },
    ],
    [
      '03.01.2026 03.02.2026|Вес тела 70,1 кг 68,4 кг|ИМТ 24,9 кг/м2 24,2 кг/м2|Основной обмен 1512 ккал 1498 ккал',
      { weightKg: 68.4, bmi: 24.2, bmrKcal: 1498 },
    ],
    [
      '03.01.2026 03.02.2026|Вес, кг 70,1 68,4 −1,7 (−2,4 %)|Индекс массы тела (ИМТ) 24,9 24,2|Основной обмен веществ 1512 1498|Вода организма, % 50,1 51,2',
      { weightKg: 68.4, waterPercent: 51.2, bmi: 24.2, bmrKcal: 1498 },
    ],
    [
      '03.01.2026 03.02.2026|Вес 70,1 → 68,4 до 65|Мышцы 25,2 кг (37 %) 25,7 кг (38 %)|Висцеральный жир 8 7 ↓1 <10|ИМТ 24,9 24,2 ↓ 18,5…24,9',
      { weightKg: 68.4, muscleMassKg: 25.7, visceralFatLevel: 7, bmi: 24.2 },
    ],
    [
      'Дата 03.02.2026 Напечатано 04.02.2026|Вес 68,4 кг (50,0–65,0) 105 %|Индекс массы тела (ИМТ) 24,2 22,0',
      { weightKg: 68.4, bmi: 24.2 },
    ],
    ['Дата рождения Дата анализа|14.05.2001 03.02.2026|Вес 68,4 60,0 (−8,4)', { weightKg: 68.4 }],
    ['Дата анализа Дата печати|03.02.2026 04.02.2026|Вес 68,4 (50,0–65,0) 60,0', { weightKg: 68.4 }],
    ['14.05.2001 03.02.2026|Вес 68,4 60,0|Процент жира, % 13,3 (18,0–28,0) 58 %', { weightKg: 68.4, fatPercent: 13.3 }],
    ['14.05.2001 03.02.2026 Напечатано 04.02.2026|Вес 68,4 60,0', {}],
    ['10.01.2015 03.01.2026 03.02.2026|Вес 80,0 70,1 68,4', { weightKg: 68.4 }],
    ['Дата 03.02.2026 10:15 03.02.2026|Вес 68,4 (50,0–65,0) 105 %', { weightKg: 68.4 }],
    ['Дата рождения 28.04.1985|02.10.2014 02.10.2025|Вода, % 50,4 52,3', { waterPercent: 52.3 }],
    ['03.01.2026 03.02.2026|Вес 70 68,4|Вода 50,1 % 51,2', { weightKg: 68.4, waterPercent: 51.2 }],
    ['Дата рождения: 14.05.2001 Дата: 03.02.2026|Вес, кг 68,4 60,0', { weightKg: 68.4 }],
    [
      'ИМТ, кг/м2 до 25 28,8|Вес 50,0...65,0 68,4|Жир от 18 до 28 % 29,6',
      { fatPercent: 29.6, weightKg: 68.4, bmi: 28.8 },
    ],
    ['ИМТ 18,5…24,9 28,8', { bmi: 28.8 }],
    [
      'Вес 68,4 кг – 105 %|Мышечная масса 25,7 кг – 37,6 %|Вода 35,0 л – 51,2 %',
      { weightKg: 68.4, muscleMassKg: 25.7, waterPercent: 51.2 },
    ],
    ['ИМТ (кг/кв.м) 24,2', { bmi: 24.2 }],
    ['ИМТ (кг/м2) 18,5–24,9 24,2', { bmi: 24.2 }],
    ['03.01.2026 03.02.2026|ИМТ, кг/м2 24,9 24,2', { bmi: 24.2 }],
    ['Обезжиренная масса 48,1|Сухая масса тела 48,1|Безжировой вес 48,1|Вес 68,4', { weightKg: 68.4 }],
    ['Стандартный вес 60,0|Вес 68,4|Подкожный жир 17,1 %|Жир 21,5 %', { weightKg: 68.4, fatPercent: 21.5 }],
    ['Висцеральный жир 28,4 см²|Вес 150,4 lbs|Muscle mass (lbs) 66.1', {}],
    ['Висцеральный жир 2,1 кг', {}],
    ['Дата 03.02.2026|Вес 68,4|Дата 03.03.2026|Вес 67,0|ИМТ 24,2', { weightKg: 68.4 }],
    ['Дата 03.02.2026|Вес 68,4|Дата печати 03.03.2026|ИМТ 24,2', { weightKg: 68.4, bmi: 24.2 }],
    ['03.02.2026|Целевой вес 60|Напечатано 04.02.2026|Вес 68,4', { weightKg: 68.4 }],
    [
      '03.02.2026|Жир 21 %|ИМТ 24|Поверка до 04.02.2027|Висцеральный жир 5|Нормы: жир 10-20 %',
      { fatPercent: 21, visceralFatLevel: 5, bmi: 24 },
    ],
    ['Нормы: ИМТ 18,5-24,9; жир 18-28 %; висцеральный жир 1-9', {}],
  ])('%s gives %o', (sheet, values) => expect(read(sheet).values).toEqual(values));

  it.each([
    ['05/17/2024', '2024-05-17'],
    ['31.02.2024 01.01.1999', undefined],
    ['17.05.24|Дата 2024-03-01', '2024-03-01'],
    ['Дата рождения 14.05.2006|Дата анализа 03.02.2026', '2026-02-03'],
    ['Date of birth: 14.05.2006|DOB 2006-05-14', undefined],
    ['Дата рождения|14.05.2001|03.02.2026 10:15', '2026-02-03'],
    ['Дата рождения Рост|14.05.2001 165|03.02.2026 10:15', '2026-02-03'],
    ['Дата рождения:|03.02.2026 10:15', '2026-02-03'],
    ['Дата рождения: 14.05.1985|03.02.2026 10:15', '2026-02-03'],
    ['Дата рождения Дата анализа|14.05.1985 03.02.2026', '2026-02-03'],
    ['BMI 18.5-24.9|2026.02.03 10:15', '2026-02-03'],
    ['18.05.24.9', undefined],
  ])('%s is dated %s', (sheet, date) => expect(read(sheet).measuredOn).toBe(date));

  it.each([
    ['InBody Score|InBody770', 'InBody 770'],
    ['InBody Score', 'InBody'],
    ['InBody [InBody770]', 'InBody 770'],
    ['tanita model mc-780ma', 'Tanita MC-780MA'],
    ['МЕДАСС АВС-02', 'Медасс АВС-02'],
  ])('%s comes from %s', (sheet, device) => expect(read(sheet).device).toBe(device));

  it.each([
    ['Segmental Lean Analysis|Right Arm 3.12 kg 101.5 %|Trunk (kg) 25.4', { leanRightArmKg: 3.12, leanTrunkKg: 25.4 }],
    ['Анализ жира по сегментам|Правая рука|1,2 кг|Левая рука|Корпус 9 кг', { fatRightArmKg: 1.2, fatTrunkKg: 9 }],
    ['Segmental Lean|Trunk 3.1 kg|Trunk 3.4 kg|Trunk 3.4 kg', undefined],
    ['Segmental Lean|Trunk 3 kg 4 kg|Left Arm +0.4 kg|Left Leg 350 kg', undefined],
    ['Segmental Lean Segmental Fat|Trunk 25 kg|Fat mass: Trunk 9 kg', { fatTrunkKg: 9 }],
    ['Segmental Lean|History|Trunk 25 kg', undefined],
  ])('%s has the segments %o', (sheet, segments) => expect(read(sheet).segments).toEqual(segments));
});

it('text items of a PDF become lines, with raised decimals, and tables side by side are cut apart', () => {
  const page = [
    { str: 'Segmental Lean Analysis', x: 20, y: 100, width: 90 },
    { str: 'Segmental Fat Analysis', x: 300, y: 102.5, width: 90 },
    { str: '.4 kg', x: 102, y: 115, width: 15 },
    { str: '25', x: 90, y: 119, width: 12 },
    { str: 'Trunk', x: 20, y: 120, width: 30 },
    { str: 'Trunk 9 kg', x: 300, y: 122.5, width: 60 },
    { str: 'Weight 68,', x: 20, y: 140, width: 40 },
    { str: '4', x: 60, y: 136, width: 4 },
    { str: '2', x: 61, y: 149, width: 4 },
  ];
  const lines = linesFromPdfPages([page]);
  expect(lines).toEqual([
    'Segmental Lean Analysis Segmental Fat Analysis',
    'Trunk 25.4 kg',
    'Trunk 9 kg',
    'Weight 68,4',
    '2',
  ]);
  expect(parseAnalysisLines(lines, segmentLinesFromPdfPages([page])).segments).toEqual({
    leanTrunkKg: 25.4,
    fatTrunkKg: 9,
  });
});

it('the server’s values win where they are plausible', () => {
  const server = {
    weightKg: 350,
    bmi: 23.04,
    waterLiters: 40,
    measuredOn: '2026-02-30',
    device: ' X ',
    fatTrunkKg: '9',
  };
  expect(mergeServerReading(read('Вес 80 кг|ИМТ 25|01.02.2026'), server)).toEqual({
    hasText: true,
    measuredOn: '2026-02-01',
    device: 'X',
    values: { weightKg: 80, bmi: 23, waterPercent: 50 },
    recognized: ['measuredOn', 'weightKg', 'waterPercent', 'bmi'],
    missing: ['fatPercent', 'muscleMassKg', 'visceralFatLevel', 'bmrKcal'],
  });
});

it('a reading that found nothing says why', () => {
  expect(readFailureReason(read('Привет'), false)).toBe('подписи показателей на листе не найдены');
  expect(readFailureReason(null, true, new Error('я'.repeat(200)))).toBe(`ошибка чтения — Error: ${'я'.repeat(113)}`);
});
