/*
 * Manages services and the variants that belong to them. Archiving keeps a record and marks it,
 * while removal takes it out and is allowed only when the deletion mode computed from the whole
 * state is 'delete'. Variants follow their service: they can be added only while it is active, and
 * they go when it is removed.
 */
import type { ById } from '@/model/records/action';
import type { Service, ServiceVariant } from '@/model/records/service';
import type { Instant } from '@/model/records/values';
import { packageDeletionMode, serviceDeletionMode } from '@/model/services/serviceDeletion';
import { amendById, appended, findById, removeById, replaceById, without } from '@/model/slices/listEdits';
import { type Effects, UNCHANGED } from './effect';

export const serviceEffects = {
  ADD_SERVICE: ({ services }, service: Service) => ({ services: appended(services, [service]) }),

  UPDATE_SERVICE: ({ services }, service: Service) => ({ services: replaceById(services, service) }),

  // Requiring the active status keeps the first archivedAt when the action comes twice.
  ARCHIVE_SERVICE: ({ services }, { id, archivedAt }: ById & { archivedAt: Instant }) =>
    findById(services, id)?.status === 'active'
      ? { services: amendById(services, id, { status: 'archived', archivedAt }) }
      : UNCHANGED,

  // Variants are removed in the same step, or they would be left with a serviceId that leads
  // nowhere.
  REMOVE_SERVICE: (state, { id }: ById) =>
    findById(state.services, id) && serviceDeletionMode(id, state) === 'delete'
      ? {
          services: removeById(state.services, id),
          serviceVariants: without(state.serviceVariants, ({ serviceId }) => serviceId === id),
        }
      : UNCHANGED,

  ADD_SERVICE_VARIANT: ({ services, serviceVariants }, variant: ServiceVariant) =>
    findById(services, variant.serviceId)?.status === 'active'
      ? { serviceVariants: appended(serviceVariants, [variant]) }
      : UNCHANGED,

  UPDATE_SERVICE_VARIANT: ({ serviceVariants }, variant: ServiceVariant) => ({
    serviceVariants: replaceById(serviceVariants, variant),
  }),

  ARCHIVE_SERVICE_VARIANT: ({ serviceVariants }, { id }: ById) => ({
    serviceVariants: amendById(serviceVariants, id, { status: 'archived' }),
  }),

  REMOVE_SERVICE_VARIANT: (state, { id }: ById) =>
    packageDeletionMode(id, state) === 'delete'
      ? { serviceVariants: removeById(state.serviceVariants, id) }
      : UNCHANGED,
} satisfies Effects;
