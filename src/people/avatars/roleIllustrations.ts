/** The drawings that stand in for a profile photo. */
import type { Gender } from '@/model/records/client';

export function coachIllustration(gender: Gender | null | undefined): string {
  return gender === 'female' ? '/roles/coach-female.svg' : '/roles/coach.svg';
}

export function clientIllustration(gender: Gender | null | undefined): string | null {
  if (!gender) return null;
  return gender === 'female' ? '/roles/client.svg' : '/roles/client-male.svg';
}
