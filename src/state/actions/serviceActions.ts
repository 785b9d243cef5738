/*
 * Wraps edits to services and their variants as store actions, one dispatch per call. Nothing is
 * read from the state or checked here, so an unknown id goes to the reducer like any other.
 */
import { nowInstant } from '@/core/dates/instant';
import type { Service, ServiceVariant } from '@/model/records/service';
import type { ActionContext } from './actionContext';

export function serviceActions({ dispatch }: ActionContext) {
  return {
    addService: (service: Service) => dispatch({ type: 'ADD_SERVICE', payload: service }),
    updateService: (service: Service) => dispatch({ type: 'UPDATE_SERVICE', payload: service }),
    // The archiving time is taken at the call and travels in the payload.
    archiveService: (id: string) => dispatch({ type: 'ARCHIVE_SERVICE', payload: { id, archivedAt: nowInstant() } }),
    removeService: (id: string) => dispatch({ type: 'REMOVE_SERVICE', payload: { id } }),

    addServiceVariant: (variant: ServiceVariant) => dispatch({ type: 'ADD_SERVICE_VARIANT', payload: variant }),
    updateServiceVariant: (variant: ServiceVariant) => dispatch({ type: 'UPDATE_SERVICE_VARIANT', payload: variant }),
    // Unlike a service, a variant is archived without a time.
    archiveServiceVariant: (id: string) => dispatch({ type: 'ARCHIVE_SERVICE_VARIANT', payload: { id } }),
    removeServiceVariant: (id: string) => dispatch({ type: 'REMOVE_SERVICE_VARIANT', payload: { id } }),
  };
}
