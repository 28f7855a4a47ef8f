import { createFileRegistry, type DescFile } from "@bufbuild/protobuf";
import type { FileDescriptorProto } from "@bufbuild/protobuf/wkt";

/** What a generated file tells of its messages. As text it is read at once; its usual binary form holds up the start. */
export function readDescription(text: string, imports: DescFile[] = []): DescFile {
  const description: FileDescriptorProto = {
    $typeName: "google.protobuf.FileDescriptorProto",
    ...JSON.parse(text),
  };
  const findImport = (name: string) => imports.find(({ proto }) => proto.name === name);
  return createFileRegistry(description, findImport).getFile(description.name)!;
}
