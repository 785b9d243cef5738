/*
 * Shows the form controls in their usual arrangement: a search field, a card of labelled fields
 * and a footer with two buttons. The fields are a component of their own because the modal among
 * the overlay samples shows the same set. Nothing is validated or sent; the email error is fixed
 * text.
 */
import { useState } from 'react';
import type { Units } from '@/model/money/sessionUnits';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { FormField } from '@/ui/forms/FormField';
import { FormFooter } from '@/ui/forms/FormFooter';
import { PasswordInput } from '@/ui/forms/PasswordInput';
import { SearchField } from '@/ui/forms/SearchField';
import { Select } from '@/ui/forms/Select';
import { SessionDurationChips } from '@/ui/forms/SessionDurationChips';
import { Textarea } from '@/ui/forms/Textarea';
import { TextInput } from '@/ui/forms/TextInput';
import { TimeSelect } from '@/ui/forms/TimeSelect';

export function FormSamples() {
  // Keeps the typed text only so that the field can display it; no list is filtered by it.
  const [search, setSearch] = useState('');
  return (
    <>
      <SearchField placeholder="Поиск по имени" value={search} onChange={setSearch} />
      <Card variant="section">
        <SampleFields />
      </Card>
      <FormFooter>
        <Button variant="secondary">Отмена</Button>
        <Button>Сохранить</Button>
      </FormFooter>
    </>
  );
}

/**
 * Each place that mounts this has its own start time and duration, and they are lost when it
 * unmounts. The text fields are given at most a default value, so no state here follows what is
 * typed into them.
 */
export function SampleFields() {
  // Shared by the start select and the duration chips, so a newly picked start reaches the chips
  // in the same render.
  const [time, setTime] = useState('');
  const [hours, setHours] = useState<Units>(1.5);
  return (
    <>
      <FormField label="Имя" required helperText="Так клиент будет записан в календаре">
        <TextInput defaultValue="Мария Лебедева" />
      </FormField>
      <FormField label="Email" error="Укажите корректный email">
        <TextInput type="email" placeholder="name@example.com" />
      </FormField>
      <div className="form-row">
        <FormField label="Дата">
          <TextInput type="date" defaultValue="2030-03-05" />
        </FormField>
        <FormField label="Начало">
          <TimeSelect value={time} onChange={setTime} testId="kit-time" />
        </FormField>
      </div>
      <SessionDurationChips value={hours} onChange={setHours} time={time} deducts testId="kit-duration" />
      <FormField label="Услуга">
        <Select fullWidth>
          <option>Персональная · 2 800 ₽</option>
          <option>Парная · 4 000 ₽</option>
        </Select>
      </FormField>
      <FormField label="Пароль">
        <PasswordInput placeholder="Пароль" autoComplete="off" />
      </FormField>
      <FormField label="Заметка">
        <Textarea fullWidth placeholder="Что важно помнить" />
      </FormField>
    </>
  );
}
