/*
 * Puts together who the client is: photo, name, sex and age from his card, and the latest body
 * figures from analyses and measurements. A fact without a value is dropped rather than shown
 * empty. The name and basic facts are handed to the photo picker to sit beside the picture, body
 * composition goes below, and the pencil opens the sheet where the card is edited.
 */
import { type ReactNode, useState } from 'react';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useToday } from '@/core/dates/useClock';
import { latestBodySummary } from '@/model/body/analyses';
import { formatBodyMetricValue } from '@/model/body/metric';
import { formatAge } from '@/model/profile/age';
import { SEX_OPTIONS } from '@/model/profile/sexOptions';
import { AvatarPicker } from '@/people/avatars/AvatarPicker';
import { Card } from '@/ui/controls/Card';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { MyCardSheet } from './MyCardSheet';
import './IdentityCard.css';

/**
 * For weights and percentages; height is rounded to whole centimetres instead, so 172.6 is shown
 * as 173.
 */
const tenths = (value: number) => formatBodyMetricValue({ digits: 1 }, value);

/** The client's photo and name, and his figures from the card and from what was measured last. */
export function IdentityCard({ data, updateData }: BundleProps) {
  const { userId } = useAuthSessionRef().current;
  const today = useToday();
  const [editing, setEditing] = useState(false);
  const { gender, birthDate } = data.client;
  // Both sources go in, and a figure that neither gives is expected as null. The checks below
  // therefore compare with null and don't test for truth, which would also hide a 0.
  const { heightCm, weightKg, muscleMassKg, fatPercent, fatMassKg } = latestBodySummary(
    data.bodyCompositionAnalyses,
    data.bodyMeasurements,
  );
  // Undefined when the gender matches no option; the optional chaining then skips toLowerCase as
  // well, and the fact isn't drawn.
  const sex = SEX_OPTIONS.find(({ value }) => value === gender)?.label.toLowerCase();

  // Shows the email when there is no name yet, so the heading isn't blank. The birth date is
  // turned round as text, without a Date and its time zones: "1990-05-07" splits into three parts,
  // is reversed and becomes "07.05.1990".
  const stats = (
    <div className="identity__stats" data-testid="client-profile-stats">
      <div className="row">
        <h2 className="identity__name">{data.selfName || data.email}</h2>
        <IconButton
          className="identity__edit"
          aria-label="Изменить мои данные"
          data-testid="client-my-card-edit"
          onClick={() => setEditing(true)}
        >
          <Icon name="edit" size={18} />
        </IconButton>
      </div>
      <dl className="identity__facts">
        {sex && (
          <Fact label="Пол" testId="client-profile-gender">
            {sex}
          </Fact>
        )}
        {birthDate && (
          <Fact label="Возраст" testId="client-profile-age">
            {formatAge(birthDate, today)} <small className="muted">{birthDate.split('-').reverse().join('.')}</small>
          </Fact>
        )}
        {heightCm !== null && (
          <Fact label="Рост" testId="client-profile-height">
            {Math.round(heightCm)} см
          </Fact>
        )}
        {weightKg !== null && (
          <Fact label="Вес" testId="client-profile-weight">
            {tenths(weightKg)} кг
          </Fact>
        )}
      </dl>
    </div>
  );

  // The composition list appears if muscle mass or fat percentage is known. Fat mass is only an
  // addition in brackets after the percentage, so by itself it doesn't open the list. The sheet is
  // always rendered and is shown through its open flag; it goes without a photo because the picker
  // is already on this card.
  return (
    <Card variant="section">
      <AvatarPicker userId={userId} gender={gender} layout="tap" aside={stats} />
      {(muscleMassKg !== null || fatPercent !== null) && (
        <dl className="identity__composition" data-testid="client-profile-composition">
          {muscleMassKg !== null && (
            <Fact label="Мышцы" testId="client-profile-muscle">
              {tenths(muscleMassKg)} кг
            </Fact>
          )}
          {fatPercent !== null && (
            <Fact label="Жир" testId="client-profile-fat">
              {tenths(fatPercent)} % {fatMassKg !== null && <small className="muted">({tenths(fatMassKg)} кг)</small>}
            </Fact>
          )}
        </dl>
      )}
      <MyCardSheet
        open={editing}
        withPhoto={false}
        data={data}
        updateData={updateData}
        onClose={() => setEditing(false)}
      />
    </Card>
  );
}

/**
 * One term with its value. The div around the pair is allowed inside a dl and gives each fact a
 * single element for layout and tests.
 */
function Fact({ label, testId, children }: { readonly label: string; readonly testId: string; children: ReactNode }) {
  return (
    <div data-testid={testId}>
      <dt className="small muted">{label}</dt>
      <dd>{children}</dd>
    </div>
  );
}
