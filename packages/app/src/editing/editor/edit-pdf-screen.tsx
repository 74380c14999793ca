/*
 * Shows an open document with the tool bar below it, and writes the edits on request. One Editor
 * lives as long as the screen and is what the parts share: the tools change its state, the app bar
 * and the page layers listen to it, and its history drives undo and redo. The chosen tool also
 * steers the viewer, which lets text be selected for a tool without a PageLayer and drops its zoom
 * limit of 1 for a tool with one.
 */
import { CvPdfViewer, type PageBuilder } from "@paperlon/viewer";
import { useEffect, useRef, useState, useSyncExternalStore } from "react";
import { reportFailure } from "../../documents/actions/document-actions.ts";
import { listWritten } from "../../documents/store/file-cubits.ts";
import type { FileModel } from "../../documents/store/file-model.ts";
import { baseName } from "../../documents/store/file-name.ts";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { L10n, useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import type { Routes } from "../../navigation/routes.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { isAway } from "../../placements/while-away.ts";
import { useCarefulBack, useOpenPdf } from "../../reading/open-pdf.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { editorTools } from "../editor-tools.ts";
import styles from "./edit-pdf-screen.module.css";
import { Editor } from "./editor.ts";
import type { PageLayerProps } from "./editor-tool.ts";
import { PlacedLayer } from "./placed-layer.tsx";
import { ToolBar } from "./tool-bar.tsx";
import { useKeptEdits } from "./use-kept-edits.ts";

/**
 * Merges this route's parameters into the shared Routes interface. EditPdfScreen takes its props
 * from the same entry, so a change here reaches both.
 */
declare module "../../navigation/routes.ts" {
  interface Routes {
    EditPdfRoute: {
      pdfFile: FileModel;
      password?: string | undefined;
      /** How far the document is scrolled at first, in pixels of its column at zoom 1. */
      top?: number;
    };
  }
}

/** Puts texts, pictures and marks on the pages of a document. Its file gets them all at once. */
export function EditPdfScreen({ pdfFile, password, top = 0 }: Routes["EditPdfRoute"]) {
  const [isShown, setShown] = useState(false);
  const leave = () => appRouter.pop();
  const pdf = useOpenPdf(pdfFile, leave, password);
  const { controller } = pdf;
  useCarefulBack(controller, leave);
  useEffect(() => controller.jumpTo(0, top), [controller, top]);
  const pages = useRef<HTMLDivElement>(null);
  // Made once, as its state and history must outlast each render. The height is a function because
  // the element is not there yet; until it is, the answer is 0.
  const [editor] = useState(() => new Editor(controller, () => pages.current?.clientHeight ?? 0));
  const [buildPage] = useState(() => createPageBuilder(editor));
  useKeptEdits(editor, pdfFile.file.path);
  const { tool } = useStateOf(editor.state);
  return (
    <main className={styles.screen} aria-label={baseName(pdfFile.file.path)}>
      <EditPdfAppBar editor={editor} pdfFile={pdfFile} />
      <div ref={pages} className={styles.pages} data-pages>
        <CvPdfViewer
          {...pdf}
          undoController={editor.history}
          maxZoomLevel={tool?.PageLayer ? undefined : 1}
          enableDoubleTapZooming={false}
          enableTextSelection={tool !== undefined && !tool.PageLayer}
          canShowTextSelectionMenu={false}
          pageBuilder={buildPage}
          onTap={() => editor.update({ taken: undefined })}
          onTextSelectionChanged={() => editor.selectedText.update(controller.selectedText)}
          onDocumentLoaded={() => setShown(true)}
        />
      </div>
      {/* It has its room from the start: it would cover the end of a document that opens there. */}
      <div inert={!isShown}>
        <ToolBar editor={editor} tools={editorTools} />
      </div>
      <Advertisement place="bannerAll" />
    </main>
  );
}

/**
 * Takes the editor and not the tool, since the builder is made once: what changes with the tool is
 * left to ToolLayer. Without geometry a page shows its content alone.
 */
function createPageBuilder(editor: Editor): PageBuilder {
  return (_, content, size, geometry) => (
    <div className={styles.page} style={size}>
      {content}
      {geometry && <PlacedLayer editor={editor} geometry={geometry} />}
      {geometry && <ToolLayer editor={editor} geometry={geometry} />}
    </div>
  );
}

/**
 * Listens to the state by itself, so choosing another tool swaps the layer on pages already built.
 * Without a tool, or with one that has no PageLayer, it draws nothing.
 */
function ToolLayer(props: PageLayerProps) {
  const { PageLayer } = useStateOf(props.editor.state).tool ?? {};
  return PageLayer && <PageLayer {...props} />;
}

interface EditPdfAppBarProps {
  readonly editor: Editor;
  readonly pdfFile: FileModel;
}

function EditPdfAppBar({ editor, pdfFile }: EditPdfAppBarProps) {
  const tr = useL10n();
  const { controller, history } = editor;
  const { group, tool, taken } = useStateOf(editor.state);
  // What `read` gives must stay equal while nothing changes; a new object at each call would
  // render without end. `isUnwritten` is the controller's, yet a change in the history is what has
  // it read again.
  const useHistory = <Value,>(read: () => Value) => useSyncExternalStore(history.subscribe, read);
  const isUnwritten = useHistory(() => controller.isUnwritten);
  const canUndo = useHistory(() => history.canUndo);
  const canRedo = useHistory(() => history.canRedo);
  // Goes back one step at a time. With a PageLayer tool chosen from a group, the first tap drops
  // the tool, the second the group, and the third asks to leave.
  const close = () => {
    if (tool?.PageLayer) editor.update({ tool: undefined });
    else if (group || tool || taken)
      editor.update({ group: undefined, tool: undefined, taken: undefined });
    else appRouter.maybePop();
  };
  // kindOf knows what was placed through `editor.place`; for anything else the screen's own title
  // stands.
  const title = (taken && editor.kindOf(taken)?.title(tr)) ?? tr.editPdf;
  return (
    <CustomAppBar
      leading={<IconButton icon="close" label={tr.back} onClick={close} />}
      title={
        tool || canUndo || canRedo ? (
          <span className={styles.history}>
            <IconButton
              icon="undo"
              label={tr.undo}
              aria-disabled={!canUndo}
              onClick={() => history.undo()}
            />
            <IconButton
              icon="redo"
              label={tr.redo}
              aria-disabled={!canRedo}
              onClick={() => history.redo()}
            />
          </span>
        ) : (
          title
        )
      }
      actions={
        isUnwritten && (
          <IconButton icon="check" label={tr.save} onClick={() => save(editor, pdfFile)} />
        )
      }
    />
  );
}

/** Writes all that was done, or leaves the file and the editor as they are. */
async function save(editor: Editor, pdfFile: FileModel): Promise<void> {
  const { controller } = editor;
  // The file would lack what is about to come. Who can tap has left a chooser, whatever the browser says.
  if (editor.isStarting && !isAway()) return;
  // What a tool still holds back for its pause has to be done before the document is written.
  editor.hurry?.();
  const file = await LoadingOverlay.during(
    () => controller.writeChanges(),
    (error) => reportFailure([pdfFile.file.path], error),
  );
  // Without a file the screen stays, and the edits with it.
  if (!file) return;
  const fileModel = listWritten(pdfFile, file);
  appRouter.replace("FileSuccessRoute", { fileModel, title: L10n.tr.editPdfSuccess });
}
