import { useLayoutEffect, useRef, useState } from 'react';
import { createId } from '@/core/ids/createId';
import { isUntouchedNewProgram, newBlankProgram } from '@/model/programs/newProgram';
import { type ProgramTemplate, programFromTemplate } from '@/model/programs/programTemplates';
import { findById } from '@/model/slices/listEdits';
import { useAppActions, useAppSelector, useGetAppState } from '@/state/store/storeHooks';
import { Page } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { useToast } from '@/ui/notices/ToastProvider';
import { ProgramEditor } from './editor/ProgramEditor';
import { ProgramList } from './ProgramList';
import { ProgramTemplates } from './ProgramTemplates';

/** A program is being built for one client, from his card. */
export interface AssignMode {
  readonly clientName: string;
  /** A blank program that the card has just made; null starts at the templates. */
  readonly programId: string | null;
  readonly onAssign: (programId: string) => void;
  readonly onBack: () => void;
}

/** `fresh`: made blank a moment ago, and taken away again when the coach goes back without having touched it. */
type View = 'list' | 'templates' | { readonly programId: string; readonly fresh: boolean };

export function ProgramsPage({ assignTo }: { readonly assignTo?: AssignMode | undefined }) {
  const programs = useAppSelector((state) => state.programs);
  const getState = useGetAppState();
  const { addProgram, deleteProgram } = useAppActions();
  const { showToast } = useToast();
  const navigation = useCoachNavigation();
  const [view, setView] = useState<View>(() => {
    if (!assignTo) return 'list';
    return assignTo.programId ? { programId: assignTo.programId, fresh: true } : 'templates';
  });
  const opened = typeof view === 'object' ? view : null;
  const program = opened && findById(programs, opened.programId);
  const backTo = assignTo?.clientName ?? 'Программы';
  const goBack = assignTo?.onBack ?? (() => setView('list'));

  // Each view starts at its top, on the page as in a dialog.
  const page = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => void (page.current?.closest('[role="dialog"]') ?? window).scrollTo(0, 0), [view]);

  function create() {
    const blank = newBlankProgram(createId);
    addProgram(blank);
    setView({ programId: blank.id, fresh: true });
  }

  function take(template: ProgramTemplate) {
    const copy = programFromTemplate(template, createId);
    addProgram(copy);
    showToast('Программа из шаблона добавлена');
    setView({ programId: copy.id, fresh: false });
  }

  function leaveEditor() {
    // The newest one: the editor has just committed the name that was being typed.
    const left = opened?.fresh && findById(getState().programs, opened.programId);
    if (left && isUntouchedNewProgram(left)) deleteProgram(left.id);
    goBack();
  }

  function content() {
    if (program) {
      const editor = { program, fresh: opened.fresh, backTo, assignTo };
      return <ProgramEditor key={program.id} {...editor} onBack={leaveEditor} />;
    }
    if (view === 'templates') return <ProgramTemplates backTo={backTo} onBack={goBack} onTake={take} />;
    return (
      <ProgramList
        programs={programs}
        onBack={assignTo?.onBack ?? navigation.onBack}
        onOpen={({ id }) => setView({ programId: id, fresh: false })}
        onCreate={create}
        onTemplates={() => setView('templates')}
      />
    );
  }

  return (
    <Page ref={page} narrow={Boolean(program)} data-testid="programs-page">
      {content()}
    </Page>
  );
}
